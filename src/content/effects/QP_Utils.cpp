/*
 * Gives effects a shared way to walk the square of cells around an element, to group those cells
 * by distance, and to show short-lived bursts and particles. The grouping is built on the walk, so
 * both clip to the board in the same way.
 */
#include "content/effects/QP_Utils.h"

#include <algorithm>
#include <cstdlib>

#include "board/grid/BoardData.h"
#include "board/grid/VZ3Utils.h"
#include "elements/Match3BoardPiece.h"
#include "engine/drawing/Particles.h"
#include "engine/objects/Scene.h"

namespace QP_Utils {

void ForEachCellAround(Match3BoardElement* element, int ratio,
                       const std::function<void(Match3BoardPiece*, int, int)>& action) {
    const Match3BoardPiece* origin = VZ3Utils::GetBoardPiece(element);
    const BoardData* board = origin ? origin->Board() : nullptr;
    if (!board) return;
    const BoardCoord place = origin->BoardPosition();
    // A blast can be far larger than the board.
    const int left = std::max(0, place.col - ratio), right = std::min(board->NumColumns() - 1, place.col + ratio);
    // With row 1 and ratio 3 the rows run from 0 to 4, or to the bottom row if that comes first.
    const int top = std::max(0, place.row - ratio), bottom = std::min(board->BottomRow(), place.row + ratio);
    for (int column = left; column <= right; column++) {
        for (int row = top; row <= bottom; row++) {
            // Places without a cell are skipped, so the action gets no null.
            if (Match3BoardPiece* cell = board->At(row, column))
                action(cell, std::abs(column - place.col), std::abs(row - place.row));
        }
    }
}

std::map<int, BoardPieceList> GetAffectedElementsInRatio(Match3BoardElement* element, int ratio) {
    std::map<int, BoardPieceList> rings;
    ForEachCellAround(element, ratio, [&](Match3BoardPiece* cell, int columns, int rows) {
        // The ring is the larger of the two distances: 2 columns and 1 row away is ring 2. With
        // ratio 2 just the cells at 2 and 2 are left out. With ratio 0 the element's own cell
        // meets that test too, and the map stays empty.
        if (columns != ratio || rows != ratio) rings[std::max(columns, rows)].push_back(cell);
    });
    return rings;
}

void ShowFor(const Engine::Ref<Engine::SceneObject>& effect, Engine::Vector3 position, float seconds) {
    // The timed destruction applies to the new copy, so the source can be shown again.
    if (effect)
        Engine::Destroy(Engine::Instantiate(effect.Readable(), position, Engine::Quaternion(1, 0, 0, 0)), seconds);
}

void PlayParticles(Engine::SceneObject* object, bool includeInactive) {
    for (Engine::Particles* particles : object->GetAllInChildren<Engine::Particles>(includeInactive)) particles->Play();
}

}  // namespace QP_Utils
