#pragma once

#include "elements/effects/AbstractDestroyElementEffect.h"

namespace Gemvale::Core::BoardElement::Effect {

// An effect that takes its time: after a moment the neighbours shake, then the elements it reached go one after the
// other. It ends when both that and its own duration are over.
class BaseDestroyElementEffect : public AbstractDestroyElementEffect {
public:
    bool blockAffectedBoardPiecesUntilFinish = false;
    float delayBetweenDestroyAffectedElements = 0.3f;    // 0: all at once
    float delayBetweenShockwaveAffectedElements = 0.3f;  // 0: all at once
    float delayBetweenShockwaveAndDestroy = 0.1f;
    float timeToStartDestroyAffectedElements = 0.5f;

    void GetAffectedElements() override {}
    void Init(const TileList& tilesList) override;
    void RaiseOnEffectStart() override;
    void RaiseOnEffectEnd() override;
    void Execute(Match3BoardElement* elementPosition, Finished onFinish) override;

    virtual Engine::Routine ReturnCallback();
    virtual void GetNeighboursElements();
    virtual void RetainAffectedElements();
    virtual void LockAffectedElements();
    virtual Engine::Routine DelayedExecution();
    virtual void PlayShockwave();
    virtual void DestroyAffectedElements();
    virtual Engine::Routine DestroyAffectedElementsDelayed();
    virtual void DestroyAffectedElementsInmediate();
    virtual Engine::Routine ShockwaveAffectedElementsDelayed();
    virtual void ShockwaveAffectedElementsInmediate();
    virtual void SortAffectedElements() {}
    virtual bool IsPossibleDestroyAffectedElement(Match3BoardElement* /*element*/) { return true; }
    virtual void DestroyAffectedElement(Match3BoardElement* element, bool forceDestroy, bool useEffect,
                                        Engine::Action OnDestroyed);
    virtual void NotifyAffectedElement(Match3BoardElement* element);
    void ClearAffectedElements();

    bool IsRunning() const { return isRunning; }

protected:
    // The last element has been dealt with.
    void EndDestroyPass();

    bool destroyEffectAfterAffectedElementsFinished = true;
    bool isRunning = false;
    bool destroyAffectedTogether = false;
    bool shockwaveAffectedTogether = false;
    bool allElementsDestroyed = false;

private:
    // One step of the destroy pass; false when this element was spared.
    bool DestroyElementAt(std::size_t index);

    BOOST_DESCRIBE_CLASS(BaseDestroyElementEffect, (AbstractDestroyElementEffect),
                         (blockAffectedBoardPiecesUntilFinish, delayBetweenDestroyAffectedElements,
                          delayBetweenShockwaveAffectedElements, delayBetweenShockwaveAndDestroy,
                          timeToStartDestroyAffectedElements),
                         (), ())
};

}  // namespace Gemvale::Core::BoardElement::Effect
