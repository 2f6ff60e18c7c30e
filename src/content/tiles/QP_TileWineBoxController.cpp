#include "content/tiles/QP_TileWineBoxController.h"

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "content/tiles/QP_TileWineBox.h"
#include "core/Debug.h"
#include "elements/Match3BoardPiece.h"
#include "engine/Time.h"
#include "engine/system/Format.h"

REGISTER_CLASS(QP_TileWineBoxController)

namespace {
constexpr float LongestWaitForFirstBottle = 2;
}

void QP_TileWineBoxController::OnCreate() {
    Match3BoardGameLogic::Instance()->OnStartBoard.Add(this, &QP_TileWineBoxController::HandleOnStartBoard);
    QP_TileWineBox::OnWineBoxTileDestroyed.Add(this, &QP_TileWineBoxController::HandleOnWineBoxTileDestroyed);
    Match3BoardElement::OnStartElementDestroy.Add(this, &QP_TileWineBoxController::HandleOnStartElementDestroy);
}

void QP_TileWineBoxController::OnDestroy() {
    if (auto* logic = Match3BoardGameLogic::Existing())
        logic->OnStartBoard.Remove(this, &QP_TileWineBoxController::HandleOnStartBoard);
    QP_TileWineBox::OnWineBoxTileDestroyed.Remove(this, &QP_TileWineBoxController::HandleOnWineBoxTileDestroyed);
    Match3BoardElement::OnStartElementDestroy.Remove(this, &QP_TileWineBoxController::HandleOnStartElementDestroy);
}

void QP_TileWineBoxController::OnEnable() {
    Engine::StartRoutine(this, OpenFirstBox());
}

Engine::Routine QP_TileWineBoxController::OpenFirstBox() {
    float waited = 0;
    while (!activeBox && waited < LongestWaitForFirstBottle) {
        co_await Engine::NextFrame();
        waited += Engine::Time::Delta();
    }
    if (!activeBox) ActivateNewBox();
}

void QP_TileWineBoxController::HandleOnStartBoard(BoardData* board) {
    // A later board has been in sight for a while, and may have opened its first box.
    if (board == GetInParents<BoardData>() && !boxesInOrder) LoadBoxes();
}

void QP_TileWineBoxController::LoadBoxes() {
    boxesInOrder = GetBoxesInOrder();
}

QP_TileWineBoxController::Boxes QP_TileWineBoxController::GetBoxesInOrder() const {
    Boxes boxes;
    const auto add = [&](const Match3BoardPiece* cell) {
        auto* box = cell && cell->Tile() ? Engine::As<QP_TileWineBox>(cell->Tile()) : nullptr;
        if (!box) return;
        box->SetBottles(bottlesPerBox);
        boxes.push_back(box);
    };
    for (const auto& cell : boardPieces) add(cell);
    const auto* board = GetInParents<BoardData>();
    if (boardPieces.empty() && board) board->ApplyActionToAll(add);
    return boxes;
}

void QP_TileWineBoxController::ActivateNewBox() {
    if (!boxesInOrder) LoadBoxes();
    QP_TileWineBox* next = nullptr;
    while (!next && !boxesInOrder->empty()) {
        next = boxesInOrder->front();
        boxesInOrder->erase(boxesInOrder->begin());
    }
    if (!next) return;
    activeBox = next;
    next->Activate(bottlesPerBox);
}

void QP_TileWineBoxController::HandleOnWineBoxTileDestroyed(QP_TileWineBox* box) {
    if (box != activeBox) return;
    activeBox = nullptr;
    ActivateNewBox();
}

void QP_TileWineBoxController::HandleOnStartElementDestroy(Match3BoardElement* element) {
    auto* bottle = Engine::As<QP_TileWineBottle>(element);
    if (bottle && bottle->Board() == GetInParents<BoardData>()) Collect(bottle);
}

void QP_TileWineBoxController::Collect(DefaultTile* bottle) {
    const auto hasPlace = [this] { return activeBox && activeBox->RemainingBottles() > 0; };
    if (!hasPlace()) ActivateNewBox();
    if (hasPlace()) {
        activeBox->AddBottle(bottle, {});
    } else {
        Gemvale::Core::Debug::LogError("[WineBoxTileController] Bottle destroyed but no box to assign");
    }
}

bool QP_TileWineBoxController::ShouldSpawnMoreNonWCTiles() const {
    const int needed = (activeBox ? activeBox->RemainingBottles() : 0) +
                       (boxesInOrder ? int(boxesInOrder->size()) : 0) * bottlesPerBox;
    Gemvale::Core::Debug::Log(
        Engine::Format("<color=orange>NEEDED BOTTLES: {0}, TILE COUNTER: {1}</color>", needed, tileCounter));
    return needed > tileCounter;
}
