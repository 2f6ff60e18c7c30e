/*
 * Decides which sack collects each destroyed tile. When its board starts, it activates the first
 * unfilled sack of each colour in cell order and lists the others as waiting. A tile that starts
 * to be destroyed goes to the active sack that allows it, or to a waiting one if that is full.
 * When a sack's destruction ends, it leaves the active list and the cells are scanned again.
 */
#include "content/tiles/QP_ColorAccumulatorController.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "content/tiles/QP_ColorAccumulatorTile.h"
#include "elements/Match3BoardPiece.h"

REGISTER_CLASS(QP_ColorAccumulatorController)
REGISTER_CLASS(QP_TileColorAccumulatorObjectiveDestroyerRule)

void QP_ColorAccumulatorController::OnCreate() {
    BoardPiecesBoardController::OnCreate();
    Match3BoardGameLogic::Instance()->OnStartBoard.Add(this, &QP_ColorAccumulatorController::HandleOnStartBoard);
    Match3BoardElement::OnEndElementDestroy.Add(this, &QP_ColorAccumulatorController::HandleOnEndElementDestroy);
    Match3BoardElement::OnStartElementDestroy.Add(this, &QP_ColorAccumulatorController::HandleOnStartElementDestroy);
}

void QP_ColorAccumulatorController::OnDestroy() {
    BoardPiecesBoardController::OnDestroy();
    if (auto* logic = Match3BoardGameLogic::Existing())
        logic->OnStartBoard.Remove(this, &QP_ColorAccumulatorController::HandleOnStartBoard);
    Match3BoardElement::OnEndElementDestroy.Remove(this, &QP_ColorAccumulatorController::HandleOnEndElementDestroy);
    Match3BoardElement::OnStartElementDestroy.Remove(this, &QP_ColorAccumulatorController::HandleOnStartElementDestroy);
}

void QP_ColorAccumulatorController::HandleOnStartBoard(BoardData* board) {
    if (board != GetInParents<BoardData>()) return;
    // Until this is set, destroyed tiles fill nothing.
    gameStarted = true;
    ActivateColorAcumulators();
}

void QP_ColorAccumulatorController::HandleOnEndElementDestroy(Match3BoardElement* element) {
    auto* sack = Engine::As<QP_ColorAccumulatorTile>(element);
    if (!sack) return;
    std::erase(activeAccumulators, sack);
    ActivateColorAcumulators();
}

void QP_ColorAccumulatorController::ActivateColorAcumulators() {
    std::vector<TileColorType> colors;
    // The colours already being collected are gathered first, so the scan can't activate a second
    // sack for one of them.
    for (const auto& sack : activeAccumulators) {
        if (sack) colors.push_back(sack->currentColor);
    }
    // Rebuilt from the cells on each pass, so sacks that have left the board drop out.
    inactiveAccumulators.clear();
    for (const auto& cell : boardPieces) {
        auto* sack = cell && cell->Tile() ? Engine::As<QP_ColorAccumulatorTile>(cell->Tile()) : nullptr;
        if (!sack || sack->hits == 0) continue;
        // Activating a sack again would show its contents in the bag a second time.
        if (std::find(activeAccumulators.begin(), activeAccumulators.end(), sack) != activeAccumulators.end()) continue;
        // With cells holding red, red and blue sacks, the first red and the blue become active and
        // the second red waits.
        if (std::find(colors.begin(), colors.end(), sack->currentColor) != colors.end()) {
            inactiveAccumulators.push_back(sack);
            continue;
        }
        colors.push_back(sack->currentColor);
        sack->Activate();
        activeAccumulators.push_back(sack);
    }
}

void QP_ColorAccumulatorController::HandleOnStartElementDestroy(Match3BoardElement* element) {
    auto* tile = gameStarted ? Engine::As<QP_DefaultTile>(element) : nullptr;
    if (!tile || tile->Board() != GetInParents<BoardData>()) return;
    if (QP_ColorAccumulatorTile* sack = SackFor(tile)) sack->FillColorAccumulator(tile);
}

QP_ColorAccumulatorTile* QP_ColorAccumulatorController::SackFor(const DefaultTile* tile) {
    const auto takesIt = [tile](const auto& sack) { return sack && sack->AllowTile(tile); };
    const auto active = std::find_if(activeAccumulators.begin(), activeAccumulators.end(), takesIt);
    if (active == activeAccumulators.end()) return nullptr;
    // A full sack stays in the active list until its destruction ends or the next matching tile
    // finds it full. If red has one place left and two red tiles go together, the first takes it,
    // and the second moves on to the next waiting red sack without waiting for that end.
    if ((*active)->hits > 0) return *active;
    activeAccumulators.erase(active);
    // The waiting list keeps cell order, so the first match is the one whose turn it is.
    const auto next = std::find_if(inactiveAccumulators.begin(), inactiveAccumulators.end(), takesIt);
    if (next == inactiveAccumulators.end()) return nullptr;
    QP_ColorAccumulatorTile* sack = *next;
    inactiveAccumulators.erase(next);
    activeAccumulators.push_back(sack);
    sack->Activate();
    return sack;
}

std::vector<TileColorType> QP_TileColorAccumulatorObjectiveDestroyerRule::GetValidColors() const {
    std::vector<TileColorType> colors;
    BoardData* board = BoardData::Current();
    if (!board) return colors;
    for (const auto& tile : board->GetTilesByTileType(TileType::COLOR_ACCUMULATOR)) {
        const auto* sack = tile ? Engine::As<QP_ColorAccumulatorTile>(tile) : nullptr;
        // Two red sacks add red once. Full and waiting sacks count too, since only their colour is
        // read.
        if (sack && std::find(colors.begin(), colors.end(), sack->currentColor) == colors.end())
            colors.push_back(sack->currentColor);
    }
    return colors;
}

bool QP_TileColorAccumulatorObjectiveDestroyerRule::IsValidTile(const DefaultTile* tile) {
    // Only normal tiles serve this goal, even where a sack allows other types.
    if (tile->TileType() != TileType::NORMAL) return false;
    const auto colors = GetValidColors();
    return std::find(colors.begin(), colors.end(), tile->TileColor()) != colors.end();
}
