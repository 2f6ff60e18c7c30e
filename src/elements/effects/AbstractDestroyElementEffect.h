#pragma once

#include "board/level/LevelEndHold.h"
#include "core/Framework.h"
#include "elements/ElementHold.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core::BoardElement::Effect {

// What happens when a special tile goes off or a power-up lands: it reaches some elements, shows itself, destroys them,
// and removes itself. From Init until its object is gone it holds up the end of the level.
class AbstractDestroyElementEffect : public Engine::Component {
public:
    using Finished = Engine::Callback<AbstractDestroyElementEffect*>;

    Types::TileType originTileType = Types::TileType::Count;  // tiles can be immune to effects of a kind
    std::string effectSound;
    float destroyDuration = 0.3f;
    float delayToDestroyEffect = 0;
    int expansiveRatio = 0;  // above 0 the neighbours shake
    int affectedRatio = 1;
    bool IsDirectional = false;
    int AreaEffect = -1;  // as far as walls are concerned; 0 spares them

    Finished OnFinishEffect;  // one only
    Engine::Event<AbstractDestroyElementEffect*> OnStartEffect;

    Engine::Ref<BoardComponent::View> view;
    Engine::Ref<Match3BoardElement> BoardElement;  // where it began
    ElementList AffectedElements;
    TileList AffectedTiles;  // tile i stands on element i
    ElementList NeigbourElements;
    ElementList VisitedElements;  // for effects that spread

    void OnDestroy() override;

    virtual void GetAffectedElements() = 0;
    virtual void Init(const TileList& tilesList);  // the tiles that were joined, if any
    virtual void InitView();
    virtual void PlayViewEffect();
    virtual void RaiseOnEffectStart();
    virtual void RaiseOnEffectEnd();
    virtual Engine::Routine DestroyDelayed();
    virtual void ReleaseAffectedElements();  // those that were never destroyed
    virtual void UnlockAffectedElements();
    virtual void ShockwaveAffectedElement(Match3BoardElement* element);
    virtual void SetDestroyColor(TileColorType /*color*/, bool /*random*/) {}  // for one that clears a colour
    virtual void Execute(Match3BoardElement* elementPosition, Finished onFinish);

protected:
    // The cell where it began, also when that was a tile.
    Match3BoardPiece* OriginCell() const;

    bool initialized = false;
    std::vector<ElementHold> elementHolds;  // until UnlockAffectedElements

private:
    LevelEndHold endHold;

    BOOST_DESCRIBE_CLASS(AbstractDestroyElementEffect, (Engine::Component),
                         (originTileType, effectSound, destroyDuration, delayToDestroyEffect, expansiveRatio,
                          affectedRatio, IsDirectional, AreaEffect, view),
                         (), ())
};

}  // namespace Gemvale::Core::BoardElement::Effect
