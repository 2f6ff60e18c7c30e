#include "elements/camera/BoardCameraController.h"

#include "board/grid/BoardData.h"
#include "board/level/StabilityChecker.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/camera/CameraSize.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"

namespace Gemvale::Core::Utils {

REGISTER_CLASS(BoardCameraController)

namespace {

// Every column has a cell, and none of them a tile.
bool IsRowCleared(const BoardData& board, int row) {
    for (int column = 0; column < board.NumColumns(); column++) {
        const Match3BoardPiece* piece = board.At(row, column);
        if (!piece || piece->Tile()) return false;
    }
    return true;
}

}  // namespace

void BoardCameraController::InitializeController() {
    if (initialized) return;
    maskAnchor = Engine::FindByTag(TAG_GAME_CAMERA);
    CameraSize::OnFinishCameraScroll.Add(this, &BoardCameraController::HandleOnFinishCameraScroll);
    if (auto* stability = StabilityChecker::Instance()) {
        stability->OnStableBoard.Add(this, &BoardCameraController::HandleOnStableBoard);
    }
}

void BoardCameraController::OnDestroy() {
    if (auto* stability = StabilityChecker::Existing()) {
        stability->OnStableBoard.Remove(this, &BoardCameraController::HandleOnStableBoard);
    }
    CameraSize::OnFinishCameraScroll.Remove(this, &BoardCameraController::HandleOnFinishCameraScroll);
    AbstractController::OnDestroy();
}

void BoardCameraController::HandleOnStableBoard() {
    BoardData* board = boardData = BoardData::Current();
    if (!board) return;
    // The rows that were cleared right below the band that has already scrolled away.
    int row = board->FirstEmptyRow;
    while (row < board->BottomRow() && IsRowCleared(*board, row + 1)) row++;
    board->FirstEmptyRow = row;
    board->SetBottomRow(row + board->NumVisibleRows);
}

void BoardCameraController::HandleOnFinishCameraScroll() {
    boardData = BoardData::Current();
}

void BoardCameraController::HandleOnNotMatchesFound() {
    if (!boardData || boardData->BottomRow() >= boardData->NumRows() - 1) return;
    const int row = boardData->BottomRow() - boardData->NumVisibleRows + 1;
    for (int column = 0; column < boardData->NumColumns(); column++) {
        const Match3BoardPiece* piece = boardData->At(row, column);
        DefaultTile* tile = piece ? piece->Tile() : nullptr;
        if (tile && !tile->IsDestroying()) tile->Destroy(this, true, false);
    }
}

void BoardCameraController::SetConfiguration(const VZ3GameCameraConfig& other) {
    bottomMaskOffset = other.bottomMaskOffset;
    topMaskOffset = other.topMaskOffset;
    maskScale = other.maskScale;
}

void BoardCameraController::ConfigureMask(const Match3BoardPiece* piece, bool top) {
    const Engine::SceneObject* prefab = Engine::LoadTemplate(prefabTopSpawnMaskPath);
    if (!prefab || !piece) return;
    Engine::SceneObject* mask = Engine::Instantiate(prefab, maskAnchor);
    mask->SetName("SpawnMaskMain_" + piece->Name());
    const Engine::Vector3 corner = piece->Host()->Position() - Engine::Vector3(0.5f, top ? -0.5f : 0.5f, 0);
    mask->SetPosition(corner + (top ? topMaskOffset : bottomMaskOffset));
    mask->SetLocalScale(mask->LocalScale() * Engine::Vector3(maskScale, 1));
    if (top) {
        mask->SetLocalEuler({0, 0, 90});
    } else {
        bottomMask = mask;
    }
}

}  // namespace Gemvale::Core::Utils
