#pragma once

#include "elements/effects/BaseDestroyElementEffect.h"

namespace Gemvale::Core::BoardElement::Effect {

// Clears rows and columns at once.
class CrossDestroyElementEffect : public BaseDestroyElementEffect {
public:
    void GetAffectedElements() override;
    void Init(const TileList& tilesList) override;
    void GetNeighboursElements() override;
    void RetainAffectedElements() override {}
    Engine::Routine DestroyAffectedElementsDelayed() override;
    Engine::Routine ShockwaveAffectedElementsDelayed() override;
    void SortAffectedElements() override;

    int FirstRowElementsCount() const { return rowElements.empty() ? 0 : int(rowElements.front().size()); }
    int FirstColumnElementsCount() const { return columnElements.empty() ? 0 : int(columnElements.front().size()); }
    bool RowContainsElement(Match3BoardPiece* piece) const;
    bool ColumnContainsElement(Match3BoardPiece* piece) const;
    bool InInIntersection(Match3BoardPiece* piece) const {
        return RowContainsElement(piece) && ColumnContainsElement(piece);
    }

protected:
    void SortRow(ElementList& line);
    void SortColumn(ElementList& line);
    // Adds the neighbours in the cell's column, then those in its row.
    void GetNeighbourCandidates(Match3BoardElement* cell, ElementList& candidates) const;

    std::vector<ElementList> rowElements;
    std::vector<TileList> rowTiles;  // what can be destroyed on each of these cells, or none
    std::vector<ElementList> columnElements;
    std::vector<TileList> columTiles;

private:
    BOOST_DESCRIBE_CLASS(CrossDestroyElementEffect, (BaseDestroyElementEffect), (), (), ())
};

}  // namespace Gemvale::Core::BoardElement::Effect
