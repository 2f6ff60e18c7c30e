/*
 * Clears the rows and columns around the effect's origin in timed steps, running from the middle
 * outward. GetAffectedElements gathers one list of cells a line, SortAffectedElements trims and
 * orders these lists and builds matching tile lists, and the two delayed routines then walk them
 * by index. The lines are the state they share, so gathering has to come before sorting, and
 * sorting before the destroy pass. Entry i of a tile list belongs to entry i of the cell list with
 * the same line number.
 */
#include "elements/effects/CrossDestroyElementEffect.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/EffectLines.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement::Effect {

REGISTER_CLASS(CrossDestroyElementEffect)

namespace {

bool AnyContains(const std::vector<ElementList>& lines, const Match3BoardPiece* piece) {
    return std::any_of(lines.begin(), lines.end(),
                       [&](const ElementList& line) { return Lines::Contains(line, piece); });
}

}  // namespace

void CrossDestroyElementEffect::Init(const TileList& tilesList) {
    // A repeated call returns before the lines are cleared, so cells gathered in the meantime are
    // kept.
    if (initialized) return;
    BaseDestroyElementEffect::Init(tilesList);
    IsDirectional = true;
    rowElements.clear();
    rowTiles.clear();
    columnElements.clear();
    columTiles.clear();
}

void CrossDestroyElementEffect::GetAffectedElements() {
    const Match3BoardPiece* origin = OriginCell();
    const BoardData* board = origin ? origin->Board() : nullptr;
    if (!board) return;
    const BoardCoord place = origin->BoardPosition();
    const auto add = [&](ElementList& line, int row, int column) {
        // The coordinate is checked before At is asked. A gap in the board adds nothing, so a
        // cell's place in the line need not equal its row or column number.
        Match3BoardPiece* cell = board->IsValidCoord(row, column) ? board->At(row, column) : nullptr;
        if (cell && cell != BoardElement) line.push_back(cell);
    };
    // A reach of n gives 2n - 1 rows with the origin's in the middle: reach 1 takes only row 4 for
    // an origin in row 4, reach 2 takes rows 3 to 5. Rows beyond the edge add no list, so in row 0
    // a reach of 2 leaves two lines.
    for (int row = place.row + 1 - affectedRatio; row < place.row + affectedRatio; row++) {
        if (row < 0 || row >= board->NumRows()) continue;
        ElementList& line = rowElements.emplace_back();
        for (int column = 0; column < board->NumColumns(); column++) add(line, row, column);
    }
    for (int column = place.col + 1 - affectedRatio; column < place.col + affectedRatio; column++) {
        if (column < 0 || column >= board->NumColumns()) continue;
        ElementList& line = columnElements.emplace_back();
        for (int row = 0; row < board->NumRows(); row++) add(line, row, column);
    }
    for (const auto* lines : {&rowElements, &columnElements}) {
        for (const ElementList& line : *lines)
            AffectedElements.insert(AffectedElements.end(), line.begin(), line.end());
    }
    // Built from the finished list, so both have the same length and order, with an empty entry
    // where a cell has no tile the effect can destroy.
    AffectedTiles = Lines::TilesOn(AffectedElements, this);
}

void CrossDestroyElementEffect::SortAffectedElements() {
    // SortRow and SortColumn use OriginCell() unchecked. Cells are gathered only when there is an
    // origin, so an empty list stops here.
    if (AffectedElements.empty()) return;
    for (ElementList& line : rowElements) {
        SortRow(line);
        // Has to follow the sorting, or the tiles would not line up with their cells. The lists
        // are appended to, so line numbers match only if rowTiles and columTiles start out empty,
        // as Init leaves them.
        rowTiles.push_back(Lines::TilesOn(line, this));
    }
    for (ElementList& line : columnElements) {
        SortColumn(line);
        columTiles.push_back(Lines::TilesOn(line, this));
    }
}

// Where the arms meet, the cells belong to the columns' lines, and the other way round.

void CrossDestroyElementEffect::SortRow(ElementList& line) {
    const BoardCoord origin = OriginCell()->BoardPosition();
    // For an origin at row 4, column 3 and a reach of 2, the line of row 3 drops its cell in
    // column 3, while the line of column 3 keeps it.
    std::erase_if(line, [&](const auto& cell) { return cell->BoardPosition().col == origin.col; });
    Lines::SortOutward(line, origin, Lines::Way::Row);
}

void CrossDestroyElementEffect::SortColumn(ElementList& line) {
    const BoardCoord origin = OriginCell()->BoardPosition();
    std::erase_if(line, [&](const auto& cell) { return cell->BoardPosition().row == origin.row; });
    Lines::SortOutward(line, origin, Lines::Way::Column);
}

void CrossDestroyElementEffect::GetNeighboursElements() {
    // Rows and columns can differ in number near an edge, so each is checked by itself. A
    // neighbour is compared only with its own line, so a cell of another line can end up among the
    // neighbours.
    for (std::size_t line = 0; line < std::max(rowElements.size(), columnElements.size()); line++) {
        if (line < rowElements.size()) Lines::AddNeighbours(rowElements[line], BoardElement, NeigbourElements);
        if (line < columnElements.size()) Lines::AddNeighbours(columnElements[line], BoardElement, NeigbourElements);
    }
}

void CrossDestroyElementEffect::GetNeighbourCandidates(Match3BoardElement* cell, ElementList& candidates) const {
    Lines::AddCandidates(cell, NeigbourElements, Lines::Way::Column, candidates);
    Lines::AddCandidates(cell, NeigbourElements, Lines::Way::Row, candidates);
}

// Each step takes the next cell of all four arms.
Engine::Routine CrossDestroyElementEffect::DestroyAffectedElementsDelayed() {
    const std::size_t lines = std::max(rowElements.size(), columnElements.size());
    // The longer arm pair sets the number of steps. With 7 columns, 9 rows, no gaps and a reach of
    // 1, the row has 6 cells and the column 8, which makes four steps; the row is used up after
    // three.
    const std::size_t length = std::max(FirstRowElementsCount(), FirstColumnElementsCount());
    for (std::size_t i = 0; i < length; i += 2) {
        for (std::size_t line = 0; line < lines; line++) {
            // Lines::At gives null for a line or place that does not exist, so
            // NotifyAffectedElement is also called with null once an arm has run out.
            NotifyAffectedElement(Lines::At(rowElements, line, i));
            NotifyAffectedElement(Lines::At(rowElements, line, i + 1));
            NotifyAffectedElement(Lines::At(columnElements, line, i + 1));
            NotifyAffectedElement(Lines::At(columnElements, line, i));
            for (DefaultTile* tile : {Lines::At(rowTiles, line, i), Lines::At(rowTiles, line, i + 1),
                                      Lines::At(columTiles, line, i + 1), Lines::At(columTiles, line, i)}) {
                if (tile) DestroyAffectedElement(tile, false, true, {});
            }
        }
        co_await Engine::Seconds(delayBetweenDestroyAffectedElements);
    }
    // Reached after the wait of the last step, and at once when there were no cells, so the pass
    // is reported as over in both cases.
    EndDestroyPass();
}

// In step with the destruction.
Engine::Routine CrossDestroyElementEffect::ShockwaveAffectedElementsDelayed() {
    const std::size_t lines = std::max(rowElements.size(), columnElements.size());
    const std::size_t length = std::max(FirstRowElementsCount(), FirstColumnElementsCount());
    for (std::size_t i = 0; i < length; i += 2) {
        for (std::size_t line = 0; line < lines; line++) {
            // Collected per line and step, so a neighbour shared by several of these cells shakes
            // once here; a later line or step can shake it again.
            ElementList candidates;
            for (const std::size_t place : {i, i + 1}) {
                GetNeighbourCandidates(Lines::At(rowElements, line, place), candidates);
                GetNeighbourCandidates(Lines::At(columnElements, line, place), candidates);
            }
            for (const auto& candidate : candidates) ShockwaveAffectedElement(candidate);
        }
        // Uses the destroy delay and the same step count as the destroy pass, which keeps the two
        // together. Changing delayBetweenShockwaveAffectedElements does not alter this pace.
        co_await Engine::Seconds(delayBetweenDestroyAffectedElements);
    }
}

// Answers from the lines as they are now: after sorting, a cell in the origin's column is no
// longer found in a row.
bool CrossDestroyElementEffect::RowContainsElement(Match3BoardPiece* piece) const {
    return AnyContains(rowElements, piece);
}
bool CrossDestroyElementEffect::ColumnContainsElement(Match3BoardPiece* piece) const {
    return AnyContains(columnElements, piece);
}

}  // namespace Gemvale::Core::BoardElement::Effect
