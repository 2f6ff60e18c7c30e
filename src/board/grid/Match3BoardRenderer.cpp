/*
 * Turns a board's data into placed cells and tiles, and later makes, attaches and counts tiles
 * during play. InitComponent drives the setup: it loads the spacing, fills the grid from the
 * hierarchy or with generated pieces, positions the cells and lets each get its first tile. Tiles
 * made in setup are only referenced by their cells at first; InitBoardTiles then initialises and
 * attaches them in one pass, before links, spawners and floor are settled. The spawn methods
 * narrow down to SpawnSpecificTile, which makes a tile, and AttachTileToBoardAt, which puts it on
 * a cell.
 */
#include "board/grid/Match3BoardRenderer.h"

#include "board/conditions/CombinedWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/BorderManager.h"
#include "board/grid/ConfigLevel.h"
#include "board/grid/ConfigurationSets.h"
#include "board/grid/DataController.h"
#include "board/spawning/BoardDataProvider.h"
#include "board/spawning/RuleEntryProperties.h"
#include "board/spawning/TileSpawnRule.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/View.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(BoardConfiguration)
REGISTER_CLASS(Match3BoardRenderer)

namespace {

// Cells and tiles carry their place in their name.
void NameByPlace(Engine::SceneObject* object, int row, int column) {
    // A piece called "Cell" at row 2, column 3 becomes "[2,3] Cell". The prefix goes in front of
    // the current name, so a second call would add another one.
    object->SetName("[" + std::to_string(row) + "," + std::to_string(column) + "] " + object->NameText());
}

void PlaySpawnAnimation(const DefaultTile* tile) {
    if (tile->view) tile->view->PlaySpawnAnimation();
}

}  // namespace

void Match3BoardRenderer::OnCreate() {
    boardData = Get<BoardData>();
}

BoardData* Match3BoardRenderer::Board() const {
    return boardData;
}

// Building a board.

void Match3BoardRenderer::InitComponent() {
    // A board below a level that is still switched off has not been created yet.
    if (!boardData) boardData = Get<BoardData>();
    BorderManager = Get<Data::BorderManager>();
    // The border manager is optional; a board without one is set up all the same.
    if (BorderManager) BorderManager->Init();
    // The order from here on matters: the spacing must be known before cells are positioned, and
    // the grid must be filled before tiles are spawned onto it.
    if (useDefaultConfiguration) LoadDefaultConfiguration();
    RaiseBoardStartedSetupEvent();
    SetupBoardTiles();
    SetupBoardRendering();
    RaiseBoardFinishedSetupEvent();
}

// An assigned configuration wins over the project's default one. When neither exists, the renderer
// keeps the distances and offsets set on itself; otherwise all five values are overwritten, for
// example a distance of 1.008 by the configuration's 1.
void Match3BoardRenderer::LoadDefaultConfiguration() {
    if (!boardConfiguration) boardConfiguration = DataController::GetDefaultBoardConfiguration();
    if (!boardConfiguration) return;
    horizontalTileOffset = boardConfiguration->HorizontalTileOffset;
    horizontalTileDistance = boardConfiguration->HorizontalTileDistance;
    verticalTileOffset = boardConfiguration->VerticalTileOffset;
    verticalTileDistance = boardConfiguration->VerticalTileDistance;
    is3DMode = boardConfiguration->Is3DMode;
}

// Listeners hear of the setup before the grid is filled. Filling it is part of this method, so an
// override that leaves out the base call has to fill the board itself.
void Match3BoardRenderer::RaiseBoardStartedSetupEvent() {
    OnBoardStartedSetup(this);
    if (autoGenerateRandom) {
        GenerateRandomBoard(boardData->NumRows(), boardData->NumColumns());
    } else {
        LoadBoardSetupFromHierarchy();
    }
}

void Match3BoardRenderer::RaiseBoardFinishedSetupEvent() {
    OnBoardFinishedSetup(this);
}
// Starts the counters at zero before the first tile is spawned.
void Match3BoardRenderer::SetupBoardTiles() {
    ResetNumTiles();
}

// Takes over the cells already standing below this object: each is given a rule, switched on,
// initialised and entered into the board at its own coordinate.
void Match3BoardRenderer::LoadBoardSetupFromHierarchy() {
    for (Match3BoardPiece* cell : GetAllInChildren<Match3BoardPiece>(true)) {
        // SetupBoardRendering dereferences the rule, so a cell without one gets an empty rule.
        // With no entries in it, the check below keeps the cell's authored tile.
        if (!cell->initialTileSpawnRule) {
            cell->initialTileSpawnRule = std::make_shared<TileSpawnRule>();
            cell->initialTileSpawnRule->ruleEntries.clear();
        }
        cell->Host()->SetActive(true);
        cell->InitComponent(false);
        if (DefaultTile* authored = cell->TileRef()) {
            // A rule with entries decides the first tile, so an authored tile gives way to it. The
            // cell lets go of the tile before it is destroyed, so that it holds no reference to a
            // dead object when the rule runs.
            if (cell->initialTileSpawnRule->ruleEntries.empty()) {
                authored->Host()->SetActive(true);
            } else {
                cell->SetTileRef(nullptr);
                Engine::DestroyNow(authored->Host());
            }
        }
        const BoardCoord place = cell->BoardCoord();
        boardData->Set(place, cell);
        // A cell without a place was complained about; it must not lie about on the board.
        if (boardData->At(place) != cell) cell->Host()->SetActive(false);
    }
}

// Fills every place of the board, in the size boardData reports, with a default piece. With 9
// rows, row 0 gets the spawners and row 8 becomes the floor.
void Match3BoardRenderer::GenerateRandomBoard(int, int) {
    const int lastRow = boardData->NumRows() - 1;
    for (int row = 0; row <= lastRow; row++) {
        for (int column = 0; column < boardData->NumColumns(); column++) {
            Match3BoardPiece* cell = SpawnBoardPiece(row, column, BoardPieceType::DEFAULT, false);
            // A missing default piece would be missing for every place, so the first failure ends
            // the whole generation and the remaining places stay without a cell.
            if (!cell) return;
            if (row == 0 && boardData->SpawnersEnabled()) {
                cell->tileSpawner = cell->Host()->AddComponent<TileSpawnerBehaviour>();
                cell->SetIsTileSpawner(true);
            }
            if (row == lastRow) cell->IsFloor = true;
        }
    }
}

// Works in two stages. The loop positions every cell and gives it a tile; the steps after it need
// all tiles in place, since they look at neighbours, links and the board as a whole.
void Match3BoardRenderer::SetupBoardRendering() {
    for (int row = 0; row < boardData->NumRows(); row++) {
        for (int column = 0; column < boardData->NumColumns(); column++) {
            Match3BoardPiece* cell = boardData->At(row, column);
            // A gap in the grid is logged and skipped, so the rest of the board is still built.
            if (!cell) {
                Engine::Log::Error("BoardPiece at board pos: " + std::to_string(row) + ", " + std::to_string(column) +
                                   " is NULL! ");
                continue;
            }
            // Rows run downwards, so y falls as the row grows, and outside 3D mode each row lies a
            // tenth further along z. With distances of 1.008 and offsets of 0, row 2, column 3
            // stands at x 3.024, y -2.016, z 0.2.
            cell->SetLocalPosition({horizontalTileDistance * float(column) + horizontalTileOffset,
                                    -verticalTileDistance * float(row) + verticalTileOffset,
                                    is3DMode ? 0 : float(row) / 10});
            // An empty cell is positioned like the others but gets no tile.
            if (cell->IsEmpty()) continue;
            if (autoGenerateRandom) {
                // A tile already on the cell is kept. The new one is marked as board setup, so it
                // is only referenced here and is initialised later by InitBoardTiles.
                if (!cell->Tile()) SpawnTileAt(row, column, {}, false, false, true, false);
                continue;
            }
            TileSpawnRule& rule = *cell->initialTileSpawnRule;
            // Settled before the rule runs. A flag that was authored as true is left alone; only a
            // false one is worked out from the rule.
            if (!rule.isTileIgnoredByAntiMatchSystems) {
                rule.isTileIgnoredByAntiMatchSystems = rule.ShouldSpawnedTileIgnoreAntiMatchSystems();
            }
            cell->ExecuteInitialSpawnRule();
        }
    }
    InitBoardTiles();
    // Goals assign their colour groups first, because the pass for exclusions fills only groups
    // that have no colour yet.
    SetWinConditionsTileGroups();
    SetWinConditionsTileGroupsForExclusion();
    DetermineBoardLinks();
    // Tiles are told that they are ready only after all have been initialised and the links
    // between cells are known.
    boardData->ApplyActionToAll([](Match3BoardPiece* cell) {
        if (cell && cell->Tile()) cell->Tile()->Initiated();
    });
    ConfigureSpawners();
    // Random boards have marked their floor already; for boards from the hierarchy this is where
    // the bottom row gets it. Gaps in that row are skipped.
    for (int column = 0; column < boardData->NumColumns(); column++) {
        if (Match3BoardPiece* cell = boardData->At(boardData->NumRows() - 1, column)) cell->IsFloor = true;
    }
}

// Brings the tiles that setup merely referenced to the state tiles have during play. Tiles that
// are already initialised are passed over.
void Match3BoardRenderer::InitBoardTiles() {
    // Tiles spawned in setup were counted by SpawnSpecificTile and are counted again below.
    // Without starting over, a single tile would show up as 2.
    ResetNumTiles();
    TileList attached;
    boardData->ApplyActionToAll([&](Match3BoardPiece* cell) {
        DefaultTile* tile = cell ? cell->TileRef() : nullptr;
        if (!tile || tile->Initialized()) return;
        // Setup placed the tile with SetTileRef alone. It is taken off and, once initialised, set
        // again through Tile, the same call AttachTileToBoardAt uses during play.
        cell->SetTileRef(nullptr);
        tile->InitComponent(false);
        IncrementTileCounter(tile->TileType(), tile->TileColor());
        cell->Tile(tile);
        attached.push_back(tile);
    });
    // Once more, now that each has its neighbours.
    for (const auto& tile : attached) {
        if (tile) tile->InitComponent(false);
    }
}

// Gives the tile group of each goal a fixed colour. A combined goal is handled part by part, one
// level deep; any other goal is handled as it is.
void Match3BoardRenderer::SetWinConditionsTileGroups() {
    AbstractWinCondition* goal = boardData->WinCondition();
    if (!goal) return;
    const auto group = [this](AbstractWinCondition* one) {
        const std::vector<TileColorType> colors = one->GetWinConditionColors();
        // Only the first colour of a goal counts. A goal without colours passes None, which
        // SetGroup ignores.
        SetGroup(one->GetTileColorGroup(), colors.empty() ? TileColorType::None : colors.front());
    };
    auto* combined = Engine::As<CombinedWinCondition>(goal);
    if (!combined) return group(goal);
    for (const auto& part : combined->Conditions()) {
        if (part) group(part);
    }
}

// Spawn rule entries can carry a win condition of their own. Its first wanted tile gives the
// entry's group its colour, unless the group already has one from a goal or an earlier entry. If a
// goal has set group 1, an entry for group 1 changes nothing, while one for group 2 still sets its
// colour.
void Match3BoardRenderer::SetWinConditionsTileGroupsForExclusion() {
    boardData->ApplyActionToAll([this](Match3BoardPiece* cell) {
        if (!cell || !cell->initialTileSpawnRule) return;
        for (const RuleEntry& entry : cell->initialTileSpawnRule->ruleEntries) {
            if (entry.initialGroup == -1 || !entry.winCondition) continue;
            if (boardData->Provider()->tileGroups.contains(entry.initialGroup)) continue;
            const ElementList wanted = entry.winCondition->GetConditionTiles();
            // No colour is assigned when the condition wants nothing, its first element is null or
            // that element is not a tile.
            const auto* tile = wanted.empty() || !wanted.front() ? nullptr : Engine::As<DefaultTile>(wanted.front());
            if (tile) boardData->Provider()->tileGroups[entry.initialGroup] = tile->TileColor();
        }
    });
}

// A group of -1 means none. Between two goals with the same group, the later one overwrites the
// colour.
void Match3BoardRenderer::SetGroup(int group, TileColorType color) {
    if (group != -1 && color != TileColorType::None) boardData->Provider()->tileGroups[group] = color;
}

// Links are worked out for every board, borders only when the level asks for them and a border set
// exists. A missing set is logged once, ahead of the loop, and does not stop the links.
void Match3BoardRenderer::DetermineBoardLinks() {
    const ConfigLevel* config = boardData->ConfigLevel();
    const bool wantsBorders = config && config->EnableBorders;
    if (wantsBorders && !boardData->BorderSet()) {
        Debug::LogError("[Match3BoardRenderer] BorderSet is null and you're trying to draw border for pieces");
    }
    boardData->ApplyActionToAll([&](Match3BoardPiece* cell) {
        if (!cell) return;
        // Cells with this switched off keep the links they were authored with.
        if (cell->autoDetermineLinks) cell->UpdateLinks();
        if (wantsBorders && boardData->BorderSet() && cell->HasBorder()) cell->CalculateBorder();
    });
    // Raised after the loop, so listeners find the links of all cells settled.
    OnDetermineBoardLinksAndNeighbors();
}

void Match3BoardRenderer::ConfigureSpawners() {
    if (!boardData->SpawnersEnabled()) return;
    boardData->ApplyActionToAll([](Match3BoardPiece* cell) {
        // Generated boards have added the behaviour already; a cell from the hierarchy may only be
        // marked as a spawner, and gets the component here.
        if (cell && cell->IsTileSpawner()) cell->Host()->GetOrAdd<TileSpawnerBehaviour>()->InitComponent();
    });
}

// Making cells and tiles.

Match3BoardPiece* Match3BoardRenderer::SpawnBoardPiece(int row, int column, BoardPieceType boardPieceType,
                                                       bool autoDestroyOldRef) {
    // A missing provider and a piece type it does not have end the same way: an error and null,
    // with the board unchanged.
    BoardDataProvider* provider = boardData->Provider();
    Match3BoardPiece* cell =
        provider && provider->HasBoardPieceOfType(boardPieceType) ? provider->GetBoardPiece(boardPieceType) : nullptr;
    if (!cell) {
        Debug::LogError("[Match3BoardRenderer] Not found board piece of type ", boardPieceType);
        return nullptr;
    }
    cell->Host()->SetParent(Host(), false);
    cell->Host()->SetLocalPosition(Engine::Zero);
    NameByPlace(cell->Host(), row, column);
    cell->InitComponent(false);
    // The old piece is read before Set overwrites its place. Without autoDestroyOldRef it leaves
    // the grid but its object stays in the scene, and the caller has to deal with it.
    Match3BoardPiece* old = boardData->At(row, column);
    if (autoDestroyOldRef && old) Engine::Destroy(old->Host());
    boardData->Set(row, column, cell);
    return cell;
}

// The random draw supplies only a type and a colour; the tile itself is then made like any
// specific one. It plays its spawn animation and replaces a tile already on the cell.
DefaultTile* Match3BoardRenderer::SpawnTileAt(int row, int column, const PropertiesData& properties, bool offBoardTile,
                                              bool, bool isBoardSetup, bool) {
    const DefaultTile* drawn = boardData->Provider()->GetRandomTilePrefab();
    if (!drawn) return nullptr;
    return SpawnSpecificTileAt(row, column, drawn->TileType(), drawn->TileColor(), properties, offBoardTile,
                               isBoardSetup, true, true);
}

DefaultTile* Match3BoardRenderer::SpawnTileAt(BoardCoord boardCoord, const PropertiesData& properties,
                                              bool offBoardTile, bool noLockedTiles, bool) {
    return SpawnTileAt(boardCoord.row, boardCoord.col, properties, offBoardTile, noLockedTiles, false, false);
}

DefaultTile* Match3BoardRenderer::SpawnSpecificTileAt(int row, int column, Types::TileType tileType,
                                                      TileColorType tileColor, const PropertiesData& properties,
                                                      bool offBoardTile, bool isBoardSetup, bool playSpawnAnimation,
                                                      bool destroyOldTile) {
    // The cell is checked before anything is made, so a place off the board neither creates nor
    // counts a tile.
    Match3BoardPiece* cell = boardData->At(row, column);
    if (!cell) return nullptr;
    DefaultTile* tile = SpawnSpecificTile(tileType, tileColor, properties, isBoardSetup, -1, playSpawnAnimation);
    // The new tile is made before the old one is touched. If the provider has none of this kind,
    // the old tile stays where it is.
    if (!tile) return nullptr;
    NameByPlace(tile->Host(), row, column);
    if (DefaultTile* old = destroyOldTile ? cell->Tile() : nullptr) {
        // A tile that is already being destroyed has announced it, so the event is not raised a
        // second time.
        if (!old->IsDestroying()) old->RaiseOnStartElementDestroy();
        Engine::Destroy(old->Host());
    }
    AttachTileToBoardAt(row, column, tile, offBoardTile, isBoardSetup, true, playSpawnAnimation);
    return tile;
}

DefaultTile* Match3BoardRenderer::SpawnSpecificTileAt(BoardCoord boardCoord, Types::TileType tileType,
                                                      TileColorType tileColor, const PropertiesData& properties,
                                                      bool offBoardTile, bool playSpawnAnimation) {
    return SpawnSpecificTileAt(boardCoord.row, boardCoord.col, tileType, tileColor, properties, offBoardTile, false,
                               playSpawnAnimation, true);
}

DefaultTile* Match3BoardRenderer::SpawnSpecificTileAt(BoardCoord place, Types::TileType type, TileColorType colour) {
    return SpawnSpecificTileAt(place, type, colour, {}, false, true);
}

// Spawns at once unless the tile on the cell is in the middle of its destruction; then the spawn
// is put off until that tile reports that it is gone. Nothing is returned, because the new tile
// may not exist yet when this ends.
void Match3BoardRenderer::SpawnSafelySpecificTileAt(BoardCoord boardCoord, Types::TileType tileType,
                                                    TileColorType tileColor, const PropertiesData& properties,
                                                    bool offBoardTile) {
    const Match3BoardPiece* cell = boardData->At(boardCoord);
    DefaultTile* old = cell ? cell->Tile() : nullptr;
    if (!old || !old->IsDestroying()) {
        SpawnSpecificTileAt(boardCoord, tileType, tileColor, properties, offBoardTile, true);
        return;
    }
    // The lambda holds copies of the arguments, the properties included, since it may run long
    // after the caller's own have gone.
    old->OnDestroyed.Add(
        this, [=, this] { SpawnSpecificTileAt(boardCoord, tileType, tileColor, properties, offBoardTile, true); });
}

DefaultTile* Match3BoardRenderer::SpawnSpecificTile(Types::TileType tileType, TileColorType tileColor,
                                                    const PropertiesData& properties, bool isBoardSetup, int health,
                                                    bool playSpawnAnimation) {
    // Parent, properties and health are set before the tile is initialised, so that its
    // initialisation can read them. The tile is not on a cell yet; the caller attaches it.
    DefaultTile* tile = boardData->Provider()->GetTile(tileType, tileColor);
    if (!tile) return nullptr;
    tile->Host()->SetParent(Host(), false);
    // Properties are split by context: the AUTO_GENERADED ones are applied to the tile now, the
    // NONE ones are stored on it as data.
    if (!properties.properties.empty()) {
        RuleEntryPropertiesProvider::SetProperties(tile, properties.FilterByContext(PropertyContext::AUTO_GENERADED));
        tile->SetPropertiesData(PropertiesData{properties.FilterByContext(PropertyContext::NONE)});
    }
    // Before it is initialised: some tiles look at it there.
    if (health >= 0 && !tile->LockInitialHealth) tile->SetHealth(health);
    // During setup this waits for InitBoardTiles, which initialises the tiles together.
    if (!isBoardSetup) tile->InitComponent(false);
    if (playSpawnAnimation) PlaySpawnAnimation(tile);
    IncrementTileCounter(tileType, tileColor);
    return tile;
}

Match3BoardPiece* Match3BoardRenderer::AttachTileToBoardAt(int row, int column, DefaultTile* tile, bool offBoardTile,
                                                           bool isBoardSetup, bool resetTilePosition,
                                                           bool playSpawnAnimation) {
    Match3BoardPiece* cell = boardData->At(row, column);
    // A null tile is logged but still returns the cell, so a returned cell does not prove that a
    // tile was attached.
    if (!tile) {
        Debug::LogError("[Match3BoardRenderer] Try to attach null tile");
        return cell;
    }
    if (!cell) return nullptr;
    // Setup only notes the tile on its cell; InitBoardTiles attaches it properly later. During
    // play the full setter runs at once.
    if (isBoardSetup) {
        cell->SetTileRef(tile);
    } else {
        cell->Tile(tile);
    }
    if (resetTilePosition) cell->ResetTilePosition();
    // A tile from SpawnSpecificTile was first initialised without a cell; this second run lets it
    // see its place on the board. Tiles marked as off board are left out.
    if (!offBoardTile && !isBoardSetup) tile->InitComponent(false);
    if (playSpawnAnimation) PlaySpawnAnimation(tile);
    tile->RaiseOnAnyTileAttachedToBoard();
    return cell;
}

Match3BoardPiece* Match3BoardRenderer::AttachTileToBoardAt(Match3BoardPiece* boardPiece, DefaultTile* tile,
                                                           bool offBoardTile, bool isBoardSetup, bool resetTilePosition,
                                                           bool playSpawnAnimation) {
    // The piece serves only to give a position, so it must not be null. The tile lands on
    // whichever cell the board holds there.
    const BoardCoord place = boardPiece->BoardPosition();
    return AttachTileToBoardAt(place.row, place.col, tile, offBoardTile, isBoardSetup, resetTilePosition,
                               playSpawnAnimation);
}

Match3BoardPiece* Match3BoardRenderer::AttachTileToBoardAt(Match3BoardPiece* cell, DefaultTile* tile) {
    return AttachTileToBoardAt(cell, tile, false, false, true, false);
}

// Counts are kept by type alone, so tiles of one type in different colours share a number. A type
// not seen before starts at 0.
void Match3BoardRenderer::IncrementTileCounter(Types::TileType tileType, TileColorType) {
    numSpawnedTiles[tileType]++;
}
void Match3BoardRenderer::DecrementTileCounter(Types::TileType tileType, TileColorType) {
    numSpawnedTiles[tileType]--;
}

// Clears the types the provider has templates for; a counter of any other type keeps its value.
// Without a provider there is nothing to go by and the counters stay.
void Match3BoardRenderer::ResetNumTiles() {
    if (!boardData->Provider()) return;
    for (const auto& [type, templates] : boardData->Provider()->TilePrefabsByType()) numSpawnedTiles[type] = 0;
}

}  // namespace Gemvale::Core::Data
