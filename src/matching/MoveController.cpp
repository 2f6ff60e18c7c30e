#include "matching/MoveController.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/grid/MoveDefinition.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/Move.h"
#include "engine/input/Input.h"

namespace Gemvale::Core::Controller {

REGISTER_CLASS(MoveController)

namespace {

void SortByGravity(BoardPieceList& pieces) {
    std::stable_sort(pieces.begin(), pieces.end(),
                     [](const auto& a, const auto& b) { return a->GravityIndex > b->GravityIndex; });
}

}  // namespace

void MoveController::InitializeController() {
    sortedPiecesList.clear();
    if (initialized) return;
    if (auto* logic = Match3BoardGameLogic::Instance())
        logic->OnChangeBoard.Add(this, &MoveController::HandleOnChangeBoard);
    DefaultTile::OnAnyTileAttachedToBoard.Add(this, &MoveController::HandleOnAnyTileAttachedToBoard);
}

void MoveController::Clean() {
    sortedPiecesList.clear();
}

void MoveController::OnDestroy() {
    DefaultTile::OnAnyTileAttachedToBoard.Remove(this, &MoveController::HandleOnAnyTileAttachedToBoard);
    if (auto* logic = Match3BoardGameLogic::Existing()) {
        logic->OnChangeBoard.Remove(this, &MoveController::HandleOnChangeBoard);
    }
}

MoveDefinition* MoveController::DefaultMoveDefinition() const {
    return defaultMoveDefinition;
}
RendererMoveDefinition* MoveController::DefaultRendererMoveDefinition() const {
    return defaultRendererMoveDefinition;
}

void MoveController::OnFixedUpdate() {
    if (Engine::Input::KeyPressed(Engine::Key::K)) {
        for (const auto& piece : sortedPiecesList) Debug::LogError("-> ", piece);
    }
    if (!initialized || !isEnabled) return;
    // Tiles that are attached meanwhile add their cells.
    for (std::size_t i = 0; i < sortedPiecesList.size(); i++) {
        const Match3BoardPiece* piece = sortedPiecesList[i];
        const DefaultTile* tile = piece ? piece->Tile() : nullptr;
        if (tile && tile->movement) tile->movement->ExecuteMove();
    }
}

void MoveController::HandleOnChangeBoard(BoardData* /*previousBoard*/, BoardData* currentBoard) {
    sortedPiecesList.clear();
    if (!currentBoard) return;
    currentBoard->ApplyActionToAll([this](Match3BoardPiece* piece) {
        if (piece) sortedPiecesList.push_back(piece);
    });
    SortByGravity(sortedPiecesList);
}

void MoveController::HandleOnAnyTileAttachedToBoard(DefaultTile* tile) {
    if (tile) AddPiece(tile->BoardPiece());
}

void MoveController::AddPiece(Match3BoardPiece* piece) {
    const Engine::Ref<Match3BoardPiece> entry(piece);
    if (!piece || std::find(sortedPiecesList.begin(), sortedPiecesList.end(), entry) != sortedPiecesList.end()) return;
    sortedPiecesList.push_back(entry);
    SortByGravity(sortedPiecesList);
}

void MoveController::RemovePiece(Match3BoardPiece* piece) {
    std::erase(sortedPiecesList, Engine::Ref<Match3BoardPiece>(piece));
}

}  // namespace Gemvale::Core::Controller
