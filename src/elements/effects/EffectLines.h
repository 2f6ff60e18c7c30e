#pragma once

#include "core/Framework.h"

// Rows and columns of cells that an effect clears outward from where it began.
namespace Gemvale::Core::BoardElement::Effect::Lines {

enum class Way { Row, Column };

bool Contains(const ElementList& list, const Match3BoardElement* element);
// The nearest first; of two at the same distance the right one, or the upper one.
void SortOutward(ElementList& line, BoardCoord origin, Way way);
// The tile that the effect can destroy on each cell, or none.
TileList TilesOn(const ElementList& cells, AbstractDestroyElementEffect* effect);
// Adds the cells beside the line that are not known yet.
void AddNeighbours(const ElementList& line, const Match3BoardElement* origin, ElementList& neighbours);
// Adds those of the neighbours that share the cell's row or column.
void AddCandidates(const Match3BoardElement* cell, const ElementList& neighbours, Way shared, ElementList& candidates);

// None outside.
template <class T>
T* At(const std::vector<Engine::Ref<T>>& line, std::size_t place) {
    return place < line.size() ? static_cast<T*>(line[place]) : nullptr;
}
template <class T>
T* At(const std::vector<std::vector<Engine::Ref<T>>>& lines, std::size_t line, std::size_t place) {
    return line < lines.size() ? At(lines[line], place) : nullptr;
}

}  // namespace Gemvale::Core::BoardElement::Effect::Lines
