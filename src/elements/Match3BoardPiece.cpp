/*
 * Runs one cell of the board: it holds a tile, knows its place and its links, and answers whether
 * tiles may fall, be swapped or spawn here. Tile(value) is the full way to change the tile, with
 * the link back and the events; SetTile and SetTileRef do less. InitComponent clears the position,
 * so whoever places the cell must set it afterwards. Once the board is set up, the cell listens to
 * its four direct neighbours for destroyed tiles. Links serve falling and may reach over holes,
 * while neighbours go strictly by position.
 */
#include "elements/Match3BoardPiece.h"

#include <algorithm>
#include <cstdlib>

#include "board/grid/BoardData.h"
#include "board/grid/BorderManager.h"
#include "board/grid/ConfigurationSets.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/grid/ReplaceChildren.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/spawning/BoardDataProvider.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/View.h"
#include "engine/objects/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/system/Log.h"
#include "matching/WallsController.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(Match3BoardPiece)

namespace {

Controller::WallsController* Walls() {
    Match3BoardGameLogic* logic = Match3BoardGameLogic::Existing();
    return logic && logic->CurrentBoardData() ? logic->WallsController() : nullptr;
}

int Sign(int value) {
    return (value > 0) - (value < 0);
}

}  // namespace

Match3BoardPiece::Match3BoardPiece() : initialTileSpawnRule(std::make_shared<TileSpawnRule>()) {}

void Match3BoardPiece::OnEnable() {
    // Removed first, because OnEnable can run again and must not leave two subscriptions.
    Data::Match3BoardRenderer::OnBoardFinishedSetup.Remove(this, &Match3BoardPiece::HandleOnBoardFinishedSetup);
    Data::Match3BoardRenderer::OnBoardFinishedSetup.Add(this, &Match3BoardPiece::HandleOnBoardFinishedSetup);
    // A board that was built while it was switched off.
    if (initialized) ListenToNeighbours();
}

void Match3BoardPiece::OnLateUpdate() {
    // Finds a tile that has gone without telling the cell, or that now names another cell. Only
    // the second is logged, but both are cleared through Tile, so that listeners hear of it.
    if (!tile.WasSet() || (tile && tile->BoardPiece() == this)) return;
    if (tile) Debug::LogError("[Match3BoardPiece] Tile boardpiece incoherence = ", this);
    Tile(nullptr);
}

void Match3BoardPiece::OnDestroy() {
    Match3BoardElement::OnDestroy();
    Data::Match3BoardRenderer::OnBoardFinishedSetup.Remove(this, &Match3BoardPiece::HandleOnBoardFinishedSetup);
    for (auto* neighbour : {&LeftPiece, &RightPiece, &TopPiece, &BottomPiece}) ListenTo(*neighbour, nullptr);
}

void Match3BoardPiece::InitComponent(bool forceInit) {
    Match3BoardElement::InitComponent(forceInit);
    BoardData* board = Board();
    if (initialTileSpawnRule) initialTileSpawnRule->boardData = board;
    // Before SetIsTileSpawner: an empty cell loses its spawner flag here and so does not get into
    // the logic's list.
    SetIsEmpty(IsEmpty());
    cachedCollider = Get<Engine::Collider>();
    SetIsTileSpawner(isTileSpawner);
    SetBoardPosition(BoardCoord::None());
    boardRenderer = board ? board->BoardRenderer() : nullptr;
    if (boardRenderer) Host()->SetParent(boardRenderer->Host());

    tileSpawner = Get<TileSpawnerBehaviour>();
    if (isTileSpawner && !tileSpawner) {
        Debug::LogError("[Match3BoardPiece] Board piece ", Name(),
                        " marked as tile spawner but hasn't tile spawner component. Added once");
        tileSpawner = Host()->AddComponent<TileSpawnerBehaviour>();
    } else if (!isTileSpawner && tileSpawner) {
        Debug::LogError("[Match3BoardPiece] Board piece ", Name(),
                        " not marked as tile spawner but has tile spawner component. Removed. Check the prefab");
        Engine::Destroy(tileSpawner);
        tileSpawner = nullptr;
    }
}

void Match3BoardPiece::Lock(Engine::Object* locker) {
    Match3BoardElement::Lock(locker);
    if (isTileSpawner && tileSpawner && IsLocked()) tileSpawner->SetEnabled(false);
}

void Match3BoardPiece::Unlock(Engine::Object* locker) {
    Match3BoardElement::Unlock(locker);
    // Lockers may overlap: with two of them, the first Unlock leaves the spawner off and the
    // second turns it on.
    if (isTileSpawner && tileSpawner && !IsLocked()) tileSpawner->SetEnabled(true);
}

void Match3BoardPiece::ElementAffectedBy(AbstractDestroyElementEffect* effect) {
    if (Controller::WallsController* walls = Walls()) walls->CheckEffectImpact(this, effect);
}

// What its tile and its place are.

DefaultTile* Match3BoardPiece::Tile() const {
    return tile;
}

void Match3BoardPiece::Tile(DefaultTile* value) {
    // Order matters: the tile already names this cell when the change is heard. The tile that was
    // here before is not told, and nothing here clears its link to the cell.
    SetTile(value);
    RaiseTileChangedEvent(tile);
}

void Match3BoardPiece::SetTile(DefaultTile* value) {
    tile = value;
    if (value) {
        value->SetBoardPiece(this);
        value->SetBoard(Board());
    }
}

DefaultTile* Match3BoardPiece::TileRef() const {
    return tile;
}
void Match3BoardPiece::SetTileRef(DefaultTile* value) {
    // Just the reference, with no event and no link back. A tile that does not name this cell by
    // the next OnLateUpdate is dropped there.
    tile = value;
}

void Match3BoardPiece::RemoveTile(DefaultTile* destroyedTile) {
    // A late call for a tile that has since been replaced leaves the new one in place.
    if (destroyedTile && tile == destroyedTile) Tile(nullptr);
}

void Match3BoardPiece::MoveTileTo(Match3BoardPiece* dstBoardPiece) {
    DefaultTile* moved = Tile();
    if (!moved) return;
    // The target takes the tile first, so that it names its new cell when this one reports itself
    // empty. The target must be another cell, for the last step would clear it again.
    dstBoardPiece->Tile(moved);
    Tile(nullptr);
}

void Match3BoardPiece::ResetTilePosition() {
    if (tile) tile->SetLocalPosition(LocalPosition());
}

void Match3BoardPiece::SetIsEmpty(bool value) {
    isEmpty = value;
    if (value) isTileSpawner = false;
}

void Match3BoardPiece::SetIsTileSpawner(bool value) {
    // The flag is kept even when there is no game logic; the list is matched only when there is
    // one, and holds a cell once at most.
    isTileSpawner = value;
    Match3BoardGameLogic* logic = Match3BoardGameLogic::Existing();
    if (!logic) return;
    const Engine::Ref<Match3BoardPiece> self(this);
    auto& spawners = logic->tileSpawners;
    const auto known = std::find(spawners.begin(), spawners.end(), self);
    if (value && known == spawners.end()) spawners.push_back(self);
    if (!value && known != spawners.end()) spawners.erase(known);
}

bool Match3BoardPiece::HasPendingTileToSpawn() const {
    return isTileSpawner && tileSpawner && (tileSpawner->HasPendingTileToSpawn() || tileSpawner->CanSpawn());
}

Data::BorderSet* Match3BoardPiece::BorderSet() const {
    return borderSet;
}
void Match3BoardPiece::SetBorderSet(Data::BorderSet* value) {
    borderSet = value;
}
Data::Match3BoardRenderer* Match3BoardPiece::BoardRenderer() const {
    return boardRenderer;
}
void Match3BoardPiece::SetBoardRenderer(Data::Match3BoardRenderer* value) {
    boardRenderer = value;
}
Engine::Vector3 Match3BoardPiece::LocalPosition() const {
    return Host()->LocalPosition();
}

void Match3BoardPiece::SetLocalPosition(Engine::Vector3 value) {
    Host()->SetLocalPosition(value);
    ResetTilePosition();
}

// What it lets happen.

bool Match3BoardPiece::CanSwitch(DefaultTile* other) const {
    if (!CanReceiveSwitch()) return false;
    const DefaultTile* own = Tile();
    // A cell without a tile agrees; otherwise its tile must agree to go to the other tile's cell,
    // or to null if there is no other tile.
    return !own || own->CanSwitchTo(other ? other->BoardPiece() : nullptr);
}

bool Match3BoardPiece::CanReceiveSwitch() const {
    return CanBeFallen();
}
bool Match3BoardPiece::CanBeFallen() const {
    return CanBeManaged() && AllowTileFalling();
}

bool Match3BoardPiece::CanContainTile() const {
    // Stricter than CanBeFallen: the cell must also be free of a tile, no hole and no spawner.
    return CanBeManaged() && AllowTileFalling() && !isTileSpawner && !Tile() && !IsEmpty();
}

bool Match3BoardPiece::CanMoveFrom(Match3BoardPiece* source) const {
    // Asks from source to this cell, the way the tile would move; the last argument swaps the two
    // ends.
    return CanContainTile() && !HasBlockerTo(source, false, true, true);
}

bool Match3BoardPiece::CanBeLink() const {
    return !IsEmpty();
}

bool Match3BoardPiece::AllowSpawnTile() const {
    const DefaultTile* own = Tile();
    // A NORMAL tile with health 1 does not prevent a spawn, one with health 2 does.
    return !own || (own->TileType() == Types::TileType::NORMAL && own->Health() < 2);
}

bool Match3BoardPiece::HasBlockerTo(Match3BoardPiece* targetPiece, bool deepSearch, bool includeDiagonals,
                                    bool inverseSourceTarget) const {
    const Controller::WallsController* walls = Walls();
    if (!walls) return false;
    return inverseSourceTarget ? walls->HasBlockerBetween(targetPiece, this, deepSearch, includeDiagonals)
                               : walls->HasBlockerBetween(this, targetPiece, deepSearch, includeDiagonals);
}

bool Match3BoardPiece::HasBlockerIn(LinkType direction) const {
    const Controller::WallsController* walls = Walls();
    return walls && walls->HasBlockerInDirection(this, direction);
}

// What others hear of it.

void Match3BoardPiece::RaiseTileChangedEvent(DefaultTile* newTile) {
    if (!AvoidRaiseTileChangedEvent) OnTileChanged(this, newTile);
    RaiseOnBoardPieceUpdated();
}

void Match3BoardPiece::RaiseEventTileDestroyed(DefaultTile* destroyedTile) {
    OnTileDestroy(destroyedTile);
}

void Match3BoardPiece::RaiseEventTileHitted(DefaultTile* hittedTile) {
    OnTileHitted(this, hittedTile);
    OnTileHit(hittedTile);
}

void Match3BoardPiece::RaiseEventTileDetached(DefaultTile* detachedTile) {
    OnTileDetached(this, detachedTile);
}
void Match3BoardPiece::RaiseOnBoardPieceUpdated() {
    OnBoardPieceUpdated();
}

void Match3BoardPiece::HandleOnBoardFinishedSetup(Data::Match3BoardRenderer* renderer) {
    // The event is shared by all boards, so a setup of another board is passed over.
    if (renderer && renderer->Board() == Board()) ListenToNeighbours();
}

void Match3BoardPiece::ListenToNeighbours() {
    // By position, not by links: past a hole the next cell is linked but is not listened to.
    ListenTo(LeftPiece, GetNeighbour(LinkType::Left));
    ListenTo(RightPiece, GetNeighbour(LinkType::Right));
    ListenTo(TopPiece, GetNeighbour(LinkType::Top));
    ListenTo(BottomPiece, GetNeighbour(LinkType::Bottom));
}

// Once only, however often boards are set up: each subscription would take one more health from a blocker.
void Match3BoardPiece::ListenTo(Engine::Ref<Match3BoardPiece>& known, Match3BoardPiece* neighbour) {
    if (known == neighbour) return;
    if (known) known->OnTileDestroy.Remove(this, &Match3BoardPiece::OnNearTileDestoy);
    known = neighbour;
    if (neighbour) neighbour->OnTileDestroy.Add(this, &Match3BoardPiece::OnNearTileDestoy);
}

void Match3BoardPiece::OnNearTileDestoy(DefaultTile* nearTile) {
    if (DefaultTile* own = Tile(); own && nearTile) own->NearTileDestruction(nearTile);
}

// Where it lies among the others.

Match3BoardPiece* Match3BoardPiece::GetLink(LinkType linkType) const {
    // links is empty until the first SetLink, so the size has to be checked as well.
    if (linkType == LinkType::Count || std::size_t(linkType) >= links.size()) return nullptr;
    return links[int(linkType)];
}

void Match3BoardPiece::SetLink(LinkType linkType, Match3BoardPiece* newLink) {
    if (linkType == LinkType::Count) return;
    links.resize(linkOffsets.size());
    links[int(linkType)] = newLink;
}

void Match3BoardPiece::CopyLinksTo(Match3BoardPiece* target) const {
    target->links = links;
}

Match3BoardPiece* Match3BoardPiece::GetNeighbour(LinkType link) const {
    const BoardData* board = Board();
    return board && link != LinkType::Count ? board->At(boardPosition + linkOffsets[int(link)]) : nullptr;
}

Match3BoardPiece* Match3BoardPiece::GetLinkPiece(LinkType linkType, bool applyFilter) const {
    Match3BoardPiece* neighbour = GetNeighbour(linkType);
    return neighbour && (!applyFilter || neighbour->CanBeLink()) ? neighbour : nullptr;
}

void Match3BoardPiece::UpdateLinks() {
    // A link that exists is kept, so calling this again only fills gaps. An empty cell that tiles
    // fall through gets into neither branch: LinkStraight passes over it.
    if (CanBeLink()) {
        const auto linkDiagonal = [this](LinkType direction) {
            // Set on this side only and just to the direct neighbour; the other cell links back in
            // its own UpdateLinks.
            if (!GetLink(direction)) SetLink(direction, GetLinkPiece(direction, true));
        };
        LinkStraight(LinkType::Top);
        linkDiagonal(LinkType::TopRight);
        LinkStraight(LinkType::Right);
        linkDiagonal(LinkType::BottomRight);
        linkDiagonal(LinkType::BottomLeft);
        LinkStraight(LinkType::Left);
        linkDiagonal(LinkType::TopLeft);
        LinkStraight(LinkType::Bottom);
    } else if (!allowTileFalling) {
        for (const LinkType direction : {LinkType::Top, LinkType::Bottom, LinkType::Left, LinkType::Right}) {
            // Both ends are cut, so that the cell beyond does not keep a link into a hole that
            // holds tiles up.
            if (Match3BoardPiece* other = GetLink(direction)) other->SetLink(InverseDirection(direction), nullptr);
            SetLink(direction, nullptr);
        }
    }
}

// Over holes that tiles fall through, to the first cell that can hold one.
void Match3BoardPiece::LinkStraight(LinkType direction) {
    // May have been set from the other side, since a straight link is written at both ends below.
    if (GetLink(direction)) return;
    // Unfiltered, because CanBeLink would refuse the first hole. With A, two open holes and D in a
    // row, A and D get linked to each other.
    Match3BoardPiece* found = GetLinkPiece(direction, false);
    while (found && found->IsEmpty() && found->allowTileFalling) found = found->GetLinkPiece(direction, false);
    if (!found || !found->CanBeLink()) return;
    SetLink(direction, found);
    found->SetLink(InverseDirection(direction), this);
}

Match3BoardPiece* Match3BoardPiece::GetDirectionNatural() const {
    return GetFallTarget(0);
}
Match3BoardPiece* Match3BoardPiece::GetDirectionAuxRight() const {
    return GetFallTarget(-1);
}
Match3BoardPiece* Match3BoardPiece::GetDirectionAuxLeft() const {
    return GetFallTarget(1);
}

Match3BoardPiece* Match3BoardPiece::GetFallTarget(int eighths) const {
    const LinkType straight = DirectionToLink(GravityDirection);
    // Directions form a ring of eight, and eighths turns from gravity along it. Adding 8 keeps the
    // value from going negative: index 0 with -1 gives 7. Gravity without a link gives null.
    return straight == LinkType::Count ? nullptr : GetLink(LinkType((int(straight) + eighths + 8) % 8));
}

LinkType Match3BoardPiece::GetDirectionBetween(const Match3BoardPiece* pieceB) const {
    if (!pieceB) return LinkType::Count;
    const Data::BoardCoord way = pieceB->boardPosition - boardPosition;
    // Only the signs count, so distance does not matter: a way of 3 rows and -5 columns becomes
    // {1, -1}, a diagonal. A step that linkOffsets lacks gives the index just past its end.
    const Data::BoardCoord step{Sign(way.row), Sign(way.col)};
    const auto found = std::find(linkOffsets.begin(), linkOffsets.end(), step);
    return LinkType(found - linkOffsets.begin());
}

LinkType Match3BoardPiece::InverseDirection(LinkType direction) {
    // Half a turn on the ring: index 1 gives 5 and 6 gives 2. Count is no direction and stays as
    // it is.
    return direction == LinkType::Count ? direction : LinkType((int(direction) + 4) % 8);
}

LinkType Match3BoardPiece::DirectionToLink(TileMoveDirection direction) {
    switch (direction) {
        case TileMoveDirection::Left:
            return LinkType::Left;
        case TileMoveDirection::Top:
            return LinkType::Top;
        case TileMoveDirection::Right:
            return LinkType::Right;
        case TileMoveDirection::Bottom:
            return LinkType::Bottom;
        default:
            return LinkType::Count;
    }
}

TileMoveDirection Match3BoardPiece::LinkToDirection(LinkType linkType) {
    switch (linkType) {
        case LinkType::Top:
            return TileMoveDirection::Top;
        case LinkType::Right:
            return TileMoveDirection::Right;
        case LinkType::Bottom:
            return TileMoveDirection::Bottom;
        case LinkType::Left:
            return TileMoveDirection::Left;
        default:
            return TileMoveDirection::Count;
    }
}

bool Match3BoardPiece::IsAdjacentTo(const Match3BoardPiece* targetBoardPiece) const {
    if (!targetBoardPiece) return false;
    const Data::BoardCoord way = targetBoardPiece->boardPosition - boardPosition;
    // Sum of both distances: 1 for a cell beside it, 2 for a diagonal one, 0 for itself.
    return std::abs(way.row) + std::abs(way.col) == 1;
}

bool Match3BoardPiece::IsAreaAdjacentTo(const Match3BoardPiece* targetBoardPiece) const {
    if (!targetBoardPiece) return false;
    const Data::BoardCoord way = targetBoardPiece->boardPosition - boardPosition;
    // The larger distance, so that diagonals count too: {1, 1} gives 1, {0, 2} gives 2 and is
    // refused.
    return std::max(std::abs(way.row), std::abs(way.col)) == 1;
}

bool Match3BoardPiece::IsCollinearWith(const Match3BoardPiece* other) const {
    return other && (boardPosition.row == other->boardPosition.row || boardPosition.col == other->boardPosition.col);
}

bool Match3BoardPiece::InInLimit() const {
    const BoardData* board = Board();
    return board && (boardPosition.row == 0 || boardPosition.col == 0 || boardPosition.row == board->NumRows() - 1 ||
                     boardPosition.col == board->NumColumns() - 1);
}

std::string Match3BoardPiece::GetFormattedName(int row, int col) const {
    return "[" + std::to_string(row) + "," + std::to_string(col) + "] " + UnformattedName();
}

std::string Match3BoardPiece::FormattedName() const {
    const Data::BoardCoord place = BoardCoord();
    return GetFormattedName(place.row, place.col);
}

std::string Match3BoardPiece::UnformattedName() const {
    const std::string& name = Host()->NameText();
    const std::size_t end = name.find("] ");
    // An earlier prefix is taken off, so that formatting twice does not stack them: "[2,5] Cell"
    // gives "Cell". A name without a proper prefix stays whole.
    return end != std::string::npos && Data::BoardCoord::IsFormattedName(name) ? name.substr(end + 2) : name;
}

Data::BoardCoord Match3BoardPiece::BoardCoord() const {
    // Read from the object's name, not from boardPosition; the two differ when only one of them
    // was changed.
    return Data::BoardCoord::ParseCoordFromString(Host()->NameText());
}

// How a board is built from it.

namespace {

bool IsInTable(const Data::RuleEntry& asked, const Data::BoardDataProvider& provider) {
    // A random type passes at once; otherwise one row must have the type, and the colour too
    // unless it is random.
    return asked.randomType || std::ranges::any_of(provider.tilesData, [&](const Data::LevelTilesData& row) {
               return row.tile && row.tile->TileType() == asked.spawnType &&
                      (asked.randomColor || row.tile->TileColor() == asked.spawnColor);
           });
}

}  // namespace

void Match3BoardPiece::CalculateBorder() {
    if (hasBorder && boardRenderer && boardRenderer->BorderManager) boardRenderer->BorderManager->CalculateBorder(this);
}

void Match3BoardPiece::ExecuteInitialSpawnRule() {
    if (!boardRenderer || !initialTileSpawnRule || initialTileSpawnRule->ruleEntries.empty()) return;
    DefaultTile* made = initialTileSpawnRule->SpawnNewTile(true, nullptr, nullptr);
    const auto& asked = initialTileSpawnRule->spawnedEntry;
    const auto* provider = Board() ? Board()->Provider() : nullptr;
    // Only reported: the tile that was made is attached all the same.
    if (asked && provider && !IsInTable(*asked, *provider)) {
        Engine::Log::Error(FormattedName() + " asks for a tile that the level's table lacks: " +
                           Engine::NameOf(asked->spawnType) + " " + Engine::NameOf(asked->spawnColor));
    }
    if (made) {
        boardRenderer->AttachTileToBoardAt(this, made, false, true, true, false);
    }
}

void Match3BoardPiece::InitWith(Match3BoardPiece* other) {
    if (!other) return;
    allowTileFalling = other->allowTileFalling;
    allowTileDestroy = other->allowTileDestroy;
    autoDetermineLinks = other->autoDetermineLinks;
    boardData = other->boardData;
    boardPieceType = other->boardPieceType;
    boardPosition = other->boardPosition;
    boardRenderer = other->boardRenderer;
    health = other->health;
    viewPrefab = other->viewPrefab;
    initialTileSpawnRule = other->initialTileSpawnRule;
    // Before isTileSpawner is copied, because SetIsEmpty may clear that flag.
    SetIsEmpty(other->IsEmpty());
    IsFloor = other->IsFloor;
    isOrphan = other->isOrphan;
    isTemporaryOrphan = other->isTemporaryOrphan;
    // Written directly, so the logic's list of spawners does not change; InitComponent brings it
    // up to date.
    isTileSpawner = other->isTileSpawner;
    links = other->links;
    // The tile still names the other cell and must be given to this one through Tile or SetTile,
    // or OnLateUpdate drops it.
    tile = other->tile;
    ReplaceChildren(Host(), other->Host());
}

// How it is marked.

void Match3BoardPiece::Highlight(bool illuminate, bool temporal) {
    // Not illuminated but temporal is the one pair that does nothing.
    if (illuminate && !temporal) TurnOnObjective();
    if (!illuminate && !temporal) TurnOffObjective();
    if (illuminate && temporal) TurnTileDestroyedBackground();
}

IObjectiveMarker* Match3BoardPiece::ObjectiveMarker() const {
    // Null without a view or with one that is no marker; the calls below then do nothing.
    return dynamic_cast<IObjectiveMarker*>(static_cast<BoardComponent::View*>(view));
}

void Match3BoardPiece::TurnOnObjective() {
    if (IObjectiveMarker* marker = ObjectiveMarker()) marker->TurnOnObjective();
}

void Match3BoardPiece::TurnOffObjective() {
    if (IObjectiveMarker* marker = ObjectiveMarker()) marker->TurnOffObjective();
}

void Match3BoardPiece::TurnTileDestroyedBackground() {
    if (IObjectiveMarker* marker = ObjectiveMarker()) marker->TurnTileDestroyed();
}

}  // namespace Gemvale::Core::BoardElement
