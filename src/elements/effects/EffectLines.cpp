/*
 * Helpers for effects that work along rows and columns: they order a line outward, find its tiles,
 * and collect the cells beside it. They keep no state; results go into the lists the caller passes
 * or gets back.
 */
#include "elements/effects/EffectLines.h"

#include <algorithm>

#include "board/grid/VZ3Utils.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"

namespace Gemvale::Core::BoardElement::Effect::Lines {

bool Contains(const ElementList& list, const Match3BoardElement* element) {
    return std::find(list.begin(), list.end(), Engine::Ref<Match3BoardElement>(element)) != list.end();
}

void SortOutward(ElementList& line, BoardCoord origin, Way way) {
    const auto rank = [&](const Engine::Ref<Match3BoardElement>& cell) {
        const BoardCoord place = cell->BoardPosition();
        const int steps = way == Way::Row ? place.col - origin.col : origin.row - place.row;
        // Odd ranks go right or up, even ones left or down. From column 3, columns 4, 2, 5 and 1
        // get ranks 1, 2, 3 and 4, and column 3 itself gets 0.
        return steps > 0 ? 2 * steps - 1 : -2 * steps;
    };
    std::stable_sort(line.begin(), line.end(), [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
}

TileList TilesOn(const ElementList& cells, AbstractDestroyElementEffect* effect) {
    TileList tiles;
    for (const auto& cell : cells) {
        // The cast is unchecked, so the list may hold only board cells, with no empty entries.
        DefaultTile* tile = static_cast<Match3BoardPiece*>(cell.Readable())->Tile();
        // An empty entry is kept rather than skipped, so that tile i still belongs to cell i.
        tiles.push_back(tile && tile->CanBeAffectedByEffect(effect) ? tile : nullptr);
    }
    return tiles;
}

void AddNeighbours(const ElementList& line, const Match3BoardElement* origin, ElementList& neighbours) {
    for (const auto& element : line) {
        const Match3BoardPiece* cell = VZ3Utils::GetBoardPiece(element);
        for (int link = 0; cell && link < int(LinkType::Count); link++) {
            Match3BoardPiece* neighbour = cell->GetLink(LinkType(link));
            if (neighbour && neighbour != origin && !Contains(line, neighbour) && !Contains(neighbours, neighbour)) {
                neighbours.push_back(neighbour);
            }
        }
    }
}

void AddCandidates(const Match3BoardElement* cell, const ElementList& neighbours, Way shared, ElementList& candidates) {
    if (!cell) return;
    const BoardCoord place = cell->BoardPosition();
    for (const auto& neighbour : neighbours) {
        if (!neighbour) continue;
        const BoardCoord other = neighbour->BoardPosition();
        // Only the coordinate counts, not the distance: for a cell at row 5, column 4, a neighbour
        // at row 0, column 4 shares the column too.
        const bool isInLine = shared == Way::Row ? other.row == place.row : other.col == place.col;
        if (isInLine && !Contains(candidates, neighbour)) candidates.push_back(neighbour);
    }
}

}  // namespace Gemvale::Core::BoardElement::Effect::Lines
