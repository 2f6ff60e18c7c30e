#pragma once

#include "elements/effects/BaseDestroyElementEffect.h"

namespace Gemvale::Core::BoardElement::Effect {

// Clears rows or columns, outward from where it began.
class LineDestroyElementEffect : public BaseDestroyElementEffect {
public:
    bool destroyRow = false;

    void GetAffectedElements() override;
    void Init(const TileList& tilesList) override;
    void GetNeighboursElements() override;
    void RetainAffectedElements() override {}
    Engine::Routine DestroyAffectedElementsDelayed() override;
    Engine::Routine ShockwaveAffectedElementsDelayed() override;
    void SortAffectedElements() override;

protected:
    void SortRow(ElementList& line);
    void SortColumn(ElementList& line);
    // Adds the neighbours that lie across the line from this cell.
    void GetNeighbourCandidates(Match3BoardElement* cell, ElementList& candidates) const;

    std::vector<ElementList> elements;  // one list a line
    std::vector<TileList> tiles;        // what can be destroyed on each of these cells, or none
    bool destroying = false;

private:
    BOOST_DESCRIBE_CLASS(LineDestroyElementEffect, (BaseDestroyElementEffect), (destroyRow), (), ())
};

}  // namespace Gemvale::Core::BoardElement::Effect
