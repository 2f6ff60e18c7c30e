// The overlay's sections that only look: the state of cells and tiles, and who holds which lock.
#include "board/level/LockChecker.h"
#include "board/level/StabilityChecker.h"
#include "devtools/overlay/GameCheatsController.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/View.h"
#include "engine/Time.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"
#include "engine/system/Format.h"

namespace Gemvale::Core::Utils {

namespace UI = Engine::DebugUI;
using Engine::Format;
using Engine::Vector2;

namespace {

void DrawInfo(const std::string& title, std::initializer_list<std::pair<const char*, std::string>> facts) {
    std::string lines;
    for (const auto& [name, value] : facts) lines += Format("{0} = {1}\n", name, value);
    UI::Column([&] {
        UI::Box(title);
        UI::Box(lines, {.anchor = UI::TextStyle::Anchor::UpperLeft});
    });
}

// The upper half of its identifier tells an object from all others as well, and fits on a tile.
std::int64_t NumberOf(const Engine::Object* object) {
    return object->InstanceId() >> 32;
}

std::string OwnerOf(const Match3BoardElement* element) {
    return element->owner ? element->owner->ToText() : "";
}

template <class Owners>
void DrawLocks(const std::string& title, const std::string& total, const Owners& owners,
               std::string (Engine::Object::*describe)() const) {
    UI::Column([&] {
        UI::Box(title);
        UI::Label(total);
        for (const auto& [owner, count] : owners) {
            if (owner) UI::Label(Format("Obj = {0}:{1}. Locks = {2}", ((*owner).*describe)(), NumberOf(owner), count));
        }
    });
}

}  // namespace

void GameCheatsController::DrawDebugTools() {
    UI::Box("------ DEBUG TOOLS ------", {.bold = true, .italic = true});
    DrawSwitch("Board Pieces Status", visibleBoardPiecesStatus);
    DrawSwitch("Tiles Status", visibleTilesStatus);
    float scale = Engine::Time::Scale();
    UI::Label("Time Scale (" + Engine::ToText(scale) + ")");
    if (UI::Slider("TimeScale", scale, minTimeScale, maxTimeScale)) Engine::Time::SetScale(scale);

    if (visibleBoardPiecesStatus) {
        UI::Row([&] {
            UI::Toggle("Show spawners info in board pieces", visibleSpawnersInfo);
            UI::Toggle("Show health in board pieces", visibleHealthInBoardPieces);
        });
    }
    if (visibleTilesStatus) UI::Toggle("Show tiles IDs", visibleTilesIds);
    if (visibleBoardPiecesStatus || visibleTilesStatus)
        UI::Toggle("Show board elements info", visibleBoardElementsInfo);
    if (visibleBoardElementsInfo) {
        UI::Toggle("Activate selection for showing board elements info", activateSelectionForBoardElementsInfo);
    }
    UI::Toggle("Show Stability Checker info", visibleStabilityCheckerInfo);
    if (auto* stability = StabilityChecker::Existing()) stability->activateLog = visibleStabilityCheckerInfo;
    if (auto* locks = LockChecker::Existing()) locks->activateLog = visibleStabilityCheckerInfo;

    if (visibleBoardElementsInfo && visibleBoardPiecesStatus) DrawSelectedBoardPieceInfo();
    if (visibleBoardElementsInfo && visibleTilesStatus) DrawSelectedTileInfo();
    if (visibleStabilityCheckerInfo) DrawStabilityCheckerLockObjects();
}

// With the selection off the squares leave the pointer to the game, so that one can play and watch.
bool GameCheatsController::DrawStatusSquare(Vector2 corner, const std::string& text) const {
    if (activateSelectionForBoardElementsInfo) return DrawCell(corner, text);
    UI::Box({corner, Vector2(boardPieceCellScreenSize)}, text, boardPieceCellStyle);
    return false;
}

void GameCheatsController::DrawBoardPieceStatus(Match3BoardPiece* boardPiece) {
    const Vector2 corner = CornerOnScreen(GetBoardPieceBounds(boardPiece));
    const BoardCoord place = boardPiece->BoardCoord();
    if (DrawStatusSquare(corner, Format("[{0},{1}]", place.row, place.col))) {
        SelectBoardPieceToDraw(boardPiece);
        if (visibleTilesStatus) SelectTileToDraw(boardPiece->Tile());
    }
    if (boardPiece->IsEmpty()) return;
    DrawBoardElementIcon(corner + Vector2(0, boardPieceIconLocalPos), boardPiece->IsRetained(), ownerIconTexture,
                         nullptr);
    DrawBoardElementIcon(corner + boardPieceIconLocalPos, boardPiece->IsLocked(), lockIconTexture, unlockIconTexture);

    // Below the line of the cell's place.
    const Engine::Area markers{corner + Vector2(0, boardElementIconStyle.size), Vector2(boardElementIconSize)};
    const auto mark = [&](const std::string& text) { UI::Box(markers, text, boardElementIconStyle); };
    if (visibleSpawnersInfo && boardPiece->IsTileSpawner()) {
        const TileType next = GetNextTileToSpawn(boardPiece).first;
        mark("\n" + (next == TileType::Count ? "R" : Engine::NameOf(next)));
    }
    if (visibleHealthInBoardPieces) mark("H=" + Engine::ToText(boardPiece->Health()));
    if (boardPiece->IsDestroying()) mark("\nD");
    if (boardPiece->sourceDestroy) mark("\n\nSD");
}

void GameCheatsController::DrawTileStatus(DefaultTile* tile) {
    const auto* renderer = tile && tile->view ? tile->view->GetInChildren<Engine::Renderer>() : nullptr;
    if (!renderer) return;
    const Vector2 corner = CornerOnScreen(renderer->WorldBounds());
    if (DrawStatusSquare(corner, visibleTilesIds ? Engine::ToText(NumberOf(tile)) : "")) SelectTileToDraw(tile);
    DrawBoardElementIcon(corner, tile->IsRetained(), ownerIconTexture, nullptr);
}

void GameCheatsController::DrawBoardElementIcon(Vector2 corner, bool condition, const Engine::Sprite* trueTexture,
                                                const Engine::Sprite* falseTexture) const {
    UI::Box({corner, Vector2(boardElementIconSize)}, condition ? trueTexture : falseTexture);
}

void GameCheatsController::SelectBoardPieceToDraw(Match3BoardPiece* boardPiece) {
    if (boardPiece) selectedBoardPieceToDraw = boardPiece;
}

void GameCheatsController::SelectTileToDraw(DefaultTile* tile) {
    if (tile) selectedTileToDraw = tile;
}

void GameCheatsController::DrawSelectedBoardPieceInfo() const {
    const Match3BoardPiece* cell = selectedBoardPieceToDraw;
    if (!cell) return;
    DrawInfo("Board Piece Info: ", {{"Name", cell->Name()},
                                    {"Health", Engine::ToText(cell->Health())},
                                    {"Type", Engine::NameOf(cell->boardPieceType)},
                                    {"IsLocked", Engine::ToText(cell->IsLocked())},
                                    {"IsDestroying", Engine::ToText(cell->IsDestroying())},
                                    {"Tile", cell->Tile() ? cell->Tile()->Name() : "None"},
                                    {"Owner", OwnerOf(cell)}});
}

void GameCheatsController::DrawSelectedTileInfo() const {
    const DefaultTile* tile = selectedTileToDraw;
    if (!tile) return;
    DrawInfo("Tile Info: ", {{"Name", tile->Name()},
                             {"Health", Engine::ToText(tile->Health())},
                             {"Type", Engine::NameOf(tile->TileType())},
                             {"Color", Engine::NameOf(tile->TileColor())},
                             {"BoardPiece", tile->BoardPiece() ? tile->BoardPiece()->Name() : "None"},
                             {"IsLocked", Engine::ToText(tile->IsLocked())},
                             {"IsDestroying", Engine::ToText(tile->IsDestroying())},
                             {"IsTileSwitching", Engine::ToText(tile->IsTileSwitchingFrom())},
                             {"IsTileCombining", Engine::ToText(tile->IsTileCombining())},
                             {"IsJustSpawned", Engine::ToText(tile->IsJustSpawned())},
                             {"IsMoving", Engine::ToText(tile->IsMoving())},
                             {"Owner", OwnerOf(tile)}});
}

void GameCheatsController::DrawStabilityCheckerLockObjects() {
    const StabilityChecker* stability = StabilityChecker::Existing();
    if (!stability) return;
    DrawLocks("Stability Checker Lock Objects: ", "UnStableLock = " + Engine::ToText(stability->UnStableLock()),
              stability->LockObjects(), &Engine::Object::Name);
    const LockChecker* locks = LockChecker::Existing();
    if (!locks) return;
    DrawLocks("Lock Objects: ", "Lock Count = " + Engine::ToText(locks->LockCount()), locks->LockObjects(),
              &Engine::Object::ToText);
}

}  // namespace Gemvale::Core::Utils
