/*
 * Clears one or more parallel rows or columns, two cells of each line a step. GetAffectedElements
 * fills the lines, SortAffectedElements drops the empty ones and orders the rest outward, and the
 * delayed routines walk them by index. Since these take their step count from the first line,
 * sorting has to come before them.
 */
#include "elements/effects/LineDestroyElementEffect.h"

#include "board/grid/BoardData.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/EffectLines.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement::Effect {

REGISTER_CLASS(LineDestroyElementEffect)

void LineDestroyElementEffect::Init(const TileList& tilesList) {
    // Besides keeping the gathered lines, this stops a second call from moving the object forward
    // again.
    if (initialized) return;
    BaseDestroyElementEffect::Init(tilesList);
    IsDirectional = true;
    elements.clear();
    tiles.clear();
    Host()->SetPosition(Host()->Position() + Engine::Vector3(0, 0, -5));  // in front of the tiles
}

void LineDestroyElementEffect::GetAffectedElements() {
    const Match3BoardPiece* origin = OriginCell();
    const BoardData* board = origin ? origin->Board() : nullptr;
    if (!board) return;
    const BoardCoord place = origin->BoardPosition();
    const int length = destroyRow ? board->NumColumns() : board->NumRows();
    // A reach of 2 gives the offsets -1, 0 and 1, a reach of 1 only the origin's own line.
    for (int offset = 1 - affectedRatio; offset < affectedRatio; offset++) {
        ElementList line;
        for (int i = 0; i < length; i++) {
            const BoardCoord at = destroyRow ? BoardCoord{place.row + offset, i} : BoardCoord{i, place.col + offset};
            if (!board->IsValidCoord(at.row, at.col)) continue;
            if (Match3BoardPiece* cell = board->At(at)) line.push_back(cell);
        }
        const TileList onLine = Lines::TilesOn(line, this);
        AffectedElements.insert(AffectedElements.end(), line.begin(), line.end());
        AffectedTiles.insert(AffectedTiles.end(), onLine.begin(), onLine.end());
        // A line outside the board is stored too, as an empty list, until SortAffectedElements
        // removes it.
        elements.push_back(line);
        tiles.push_back(onLine);
    }
}

void LineDestroyElementEffect::SortAffectedElements() {
    // With a reach of 2 in row 0, the first line would be row -1 and empty. Left in, it would give
    // the delayed routines a length of 0, and they would take no steps.
    std::erase_if(elements, [](const ElementList& line) { return line.empty(); });
    // Built anew, since lines have been dropped and reordered. AffectedTiles keeps the order in
    // which the cells were gathered.
    tiles.clear();
    for (ElementList& line : elements) {
        destroyRow ? SortRow(line) : SortColumn(line);
        tiles.push_back(Lines::TilesOn(line, this));
    }
}

void LineDestroyElementEffect::SortRow(ElementList& line) {
    Lines::SortOutward(line, OriginCell()->BoardPosition(), Lines::Way::Row);
}

void LineDestroyElementEffect::SortColumn(ElementList& line) {
    Lines::SortOutward(line, OriginCell()->BoardPosition(), Lines::Way::Column);
}

void LineDestroyElementEffect::GetNeighboursElements() {
    for (const ElementList& line : elements) Lines::AddNeighbours(line, BoardElement, NeigbourElements);
}

void LineDestroyElementEffect::GetNeighbourCandidates(Match3BoardElement* cell, ElementList& candidates) const {
    // Across a row means along the cell's column, hence the swapped directions.
    Lines::AddCandidates(cell, NeigbourElements, destroyRow ? Lines::Way::Column : Lines::Way::Row, candidates);
}

// Two cells of each line a step: one on either side.
Engine::Routine LineDestroyElementEffect::DestroyAffectedElementsDelayed() {
    // A pass that finds another already begun lets one frame go by first.
    if (destroying) co_await Engine::NextFrame();
    destroying = true;
    const std::size_t length = elements.empty() ? 0 : elements.front().size();
    // The origin's cell is still in its line and comes first, which shifts the pairs. In a full
    // row of 7 with the origin in column 3, the steps take columns 3 and 4, then 2 and 5, then 1
    // and 6, then 0.
    for (std::size_t i = 0; i < length; i += 2) {
        for (std::size_t line = 0; line < elements.size(); line++) {
            for (const std::size_t place : {i, i + 1}) {
                // This is the tile found when the lines were sorted, not the one that may lie on
                // the cell by now.
                DefaultTile* tile = Lines::At(tiles, line, place);
                if (tile) DestroyAffectedElement(tile, false, true, {});
            }
            for (const std::size_t place : {i, i + 1}) NotifyAffectedElement(Lines::At(elements, line, place));
        }
        co_await Engine::Seconds(delayBetweenDestroyAffectedElements);
    }
    EndDestroyPass();
}

// In step with the destruction.
Engine::Routine LineDestroyElementEffect::ShockwaveAffectedElementsDelayed() {
    const std::size_t length = elements.empty() ? 0 : elements.front().size();
    for (std::size_t i = 0; i < length; i += 2) {
        for (std::size_t line = 0; line < elements.size(); line++) {
            ElementList candidates;
            for (const std::size_t place : {i, i + 1})
                GetNeighbourCandidates(Lines::At(elements, line, place), candidates);
            for (const auto& candidate : candidates) ShockwaveAffectedElement(candidate);
        }
        // The same count and delay as in the destroy pass, so each shake falls in the step that
        // clears the cells next to it.
        co_await Engine::Seconds(delayBetweenDestroyAffectedElements);
    }
}

}  // namespace Gemvale::Core::BoardElement::Effect
