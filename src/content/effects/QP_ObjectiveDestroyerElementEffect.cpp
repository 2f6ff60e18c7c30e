/*
 * Blasts the cells around an origin and sends butterflies to distant targets, which are destroyed
 * when they land. Execute starts Run, which after an optional delay passes to DoEffectAction; that
 * holds the near tiles, picks and holds the targets, and then lets the flight and the blast run
 * side by side. The end of the effect is raised when the blast is over, even if butterflies are
 * still in the air. The count in flying links Fly and Land to FlyToObjective, which sets
 * flightsOver once it is back at zero.
 */
#include "content/effects/QP_ObjectiveDestroyerElementEffect.h"

#include <algorithm>
#include <cmath>

#include "board/grid/VZ3Utils.h"
#include "board/level/Match3BoardGameLogic.h"
#include "content/effects/QP_Utils.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/ObjectiveDestroyerController.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"
#include "matching/ControllerManager.h"
#include "services/GameObjectExtensions2.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_ObjectiveDestroyerElementEffect)
REGISTER_CLASS(DestroySecondEffectObjectiveDestroyer)

using Engine::Vector3;

namespace {

constexpr float HitEffectLead = 0.3f;  // before the nominal end of the flight
constexpr float HitEffectLife = 3;

template <class T>
bool Contains(const std::vector<Engine::Ref<T>>& list, const T* one) {
    return std::find(list.begin(), list.end(), Engine::Ref<T>(one)) != list.end();
}

}  // namespace

void QP_ObjectiveDestroyerElementEffect::OnStart() {
    IsDirectional = affectedRatio == 1;
    if (Host()->ChildCount() > 0) Host()->Child(0)->SetLocalScale(0);
}

void QP_ObjectiveDestroyerElementEffect::ReleaseAffectedElements() {
    AbstractDestroyElementEffect::ReleaseAffectedElements();
    for (const auto& target : objectiveTiles) {
        // A target that has landed was already released, and one with another owner is not ours to
        // free.
        if (target && target->owner == this) target->Release(this);
    }
}

Engine::Routine QP_ObjectiveDestroyerElementEffect::DestroyDelayed() {
    co_await Engine::Seconds(delayToDestroyEffect);
    // The delay is only a minimum; the host also stays until IsOver() holds.
    co_await Engine::Until([this] { return IsOver(); });
    Engine::Destroy(Host());
}

void QP_ObjectiveDestroyerElementEffect::Execute(Match3BoardElement* elementPosition, Finished onFinish) {
    const char* sound = affectedRatio < 2 ? SoundEvents::TILE_ACTIVATION_OBJECTIVE_DESTROYER_INIT
                                          : SoundEvents::TILE_ACTIVATION_DOUBLE_OBJECTIVE_DESTROYER;
    Engine::StartRoutine(this,
                         Run(elementPosition, std::move(onFinish), sound, {this, [this] { RaiseOnEffectEnd(); }}));
}

Engine::Routine QP_ObjectiveDestroyerElementEffect::Run(Engine::Ref<Match3BoardElement> origin, Finished onFinish,
                                                        const char* sound, Engine::Action lastStep) {
    if (executeDelay > 0) co_await Engine::Seconds(executeDelay);
    QP_Utils::PlayParticles(Host(), false);
    SoundManager::Play(sound);
    // Two callbacks are in play: onFinish goes to the base effect here, while lastStep runs after
    // the blast.
    AbstractDestroyElementEffect::Execute(origin.Readable(), std::move(onFinish));
    if (expansiveRatio > 0) GetNeighboursElements();
    co_await DoEffectAction(lastStep);
}

Engine::Routine QP_ObjectiveDestroyerElementEffect::DoEffectAction(Engine::Action onFinish) {
    GetAffectedTiles();
    co_await FindObjectiveTiles(affectedRatio);
    // Started but not awaited, so the blast does not wait for the flight.
    Engine::StartRoutine(this, FlyToObjective({}));
    co_await DestroyAffectedElements();
    onFinish();
}

// The cells from which they rise

void QP_ObjectiveDestroyerElementEffect::GetNeighboursElements() {
    neigboursByLevel = QP_Utils::GetAffectedElementsInRatio(BoardElement, expansiveRatio);
}

void QP_ObjectiveDestroyerElementEffect::GetAffectedTiles() {
    Match3BoardPiece* origin = OriginCell();
    if (!origin) return;
    std::vector<Match3BoardPiece*> neighbours{origin->Top(), origin->Left(), origin->Right(), origin->Bottom()};
    // Ratio 1 covers the origin and its four sides, 5 cells at most; a higher one adds the
    // corners, which makes 9.
    if (affectedRatio > 1) {
        neighbours.insert(neighbours.end(),
                          {origin->TopLeft(), origin->TopRight(), origin->BottomLeft(), origin->BottomRight()});
    }
    AffectedElements.push_back(origin);
    for (Match3BoardPiece* cell : neighbours) {
        if (!cell) continue;
        AffectedElements.push_back(cell);
        DefaultTile* tile = cell->IsRetained() ? nullptr : cell->Tile();  // another butterfly is on its way there
        if (!tile || !tile->CanBeManaged()) continue;
        AffectedTiles.push_back(tile);
        tile->Retain(this, false);
    }
    // Taken only after the loop, so that the test for retained cells above is not met by holds of
    // this effect.
    for (const auto& cell : AffectedElements) elementHolds.emplace_back(cell, this);
}

Engine::Routine QP_ObjectiveDestroyerElementEffect::DestroyAffectedElements() {
    for (const auto& cell : AffectedElements) ShockwaveAffectedElement(cell);
    co_await Engine::Seconds(delayBetweenShockwaveAndDestroy);

    // The cells are told first, then the tiles burst.
    for (const auto& cell : AffectedElements) {
        if (cell) cell->ElementAffectedBy(this);
    }
    for (const auto& tile : AffectedTiles) DestroyTile(tile);

    if (neigboursByLevel.contains(1)) {
        co_await Engine::Seconds(delayBetweenShockwaveLevel1CrossAndCorners);
        for (const auto& cell : neigboursByLevel[1]) {
            // With ratio 1 the four sides were shaken at the start, so only the rest of this ring
            // follows now. The type is spelled out because it cannot be deduced from a Ref to a
            // board piece.
            if (!Contains<Match3BoardElement>(AffectedElements, cell)) ShockwaveAffectedElement(cell);
        }
    }
    if (neigboursByLevel.contains(2)) {
        co_await Engine::Seconds(delayBetweenShockwaveLevel2AndShockwaveLevel1);
        for (const auto& cell : neigboursByLevel[2]) ShockwaveAffectedElement(cell);
    }
    co_await Engine::Seconds(delayBetweenUnlockAndShockwaveLevel2);
    // The cells stay held through all the waves and pauses above.
    UnlockAffectedElements();
}

// Only what this effect still holds; a special tile then goes off in turn. Of a cell without a tile, what covers it.
void QP_ObjectiveDestroyerElementEffect::DestroyTile(Match3BoardElement* element) {
    // The owner test also makes a second call harmless in effect: after the release below, this
    // effect no longer owns the element and the call returns at once.
    if (!element || element->owner != this) return;
    element->Release(this);
    DefaultTile* tile = VZ3Utils::GetTile(element);
    if (tile && tile->CanBeDestroyed(this)) tile->Destroy(this);
    if (!tile) element->ElementAffectedBy(this);
}

// Where they fly

::ObjectiveDestroyerController* QP_ObjectiveDestroyerElementEffect::ObjectiveDestroyerController() {
    // Looked up on first use and kept; while none is found, each call searches again. The leading
    // :: is needed because this method hides the class of the same name.
    if (!objectiveDestroyer) objectiveDestroyer = ControllerManager::Find<::ObjectiveDestroyerController>();
    return objectiveDestroyer;
}

Match3BoardElement* QP_ObjectiveDestroyerElementEffect::GetTargetElement() {
    ::ObjectiveDestroyerController* targets = ObjectiveDestroyerController();
    // Without a controller there is no target, and FindObjectiveTiles then ends with an empty
    // list.
    return targets ? targets->GetTarget(this) : nullptr;
}

DefaultTile* QP_ObjectiveDestroyerElementEffect::GetTargetTile() {
    Match3BoardElement* target = GetTargetElement();
    return target ? Engine::As<DefaultTile>(target) : nullptr;
}

Engine::Routine QP_ObjectiveDestroyerElementEffect::FindObjectiveTiles(int count) {
    while (int(objectiveTiles.size()) < count) {
        Match3BoardElement* target = GetTargetElement();
        // There may be fewer targets than asked for. If the count is 3 and the controller gives A,
        // B and A again, the search stops with two.
        if (!target || Contains(objectiveTiles, target)) break;
        const auto* tile = Engine::As<DefaultTile>(target);
        // The cell is noted now, since the tile may stand elsewhere by the time the highlights are
        // cleared.
        if (tile && tile->BoardPiece()) startBoardPieces.push_back(tile->BoardPiece());
        target->Highlight(true, false);
        target->Retain(this, true);
        objectiveTiles.push_back(target);
        // One target a frame, each already held before the next is asked for.
        co_await Engine::NextFrame();
    }
}

// The flight

void QP_ObjectiveDestroyerElementEffect::CombineWithTrigger(Engine::SceneObject*) {}

Engine::Routine QP_ObjectiveDestroyerElementEffect::FlyToObjective(Engine::Action onComplete) {
    co_await Engine::Seconds(delayToFly);
    co_await Engine::Until([] { return !Match3BoardGameLogic::Instance()->IsReshuffling(); });
    // Read after both waits, so Fly takes each target's position as it is once a reshuffle is
    // over.
    const ElementList targets = objectiveTiles;
    for (const auto& target : targets) {
        if (target && flyingEffect) Fly(target);
    }
    // True at once if nothing took off.
    co_await Engine::Until([this] { return flying == 0; });
    // What Land has not struck off the list, such as the cell of a target that moved away or
    // vanished.
    for (const auto& cell : startBoardPieces) {
        if (cell) cell->Highlight(false, false);
    }
    flightsOver = true;
    onComplete();
}

void QP_ObjectiveDestroyerElementEffect::Fly(Match3BoardElement* target) {
    // Raised here and lowered at the end of Land; the two must stay paired, or FlyToObjective
    // would wait forever.
    flying++;
    const Vector3 from = BoardElement.Readable()->Host()->Position() + SPAWNER_OFFSET;
    // Fixed at take-off: a target that moves later is still the one destroyed, but the butterfly
    // lands at its old place.
    const Vector3 to = target->Host()->Position() + SPAWNER_OFFSET;
    Engine::SceneObject* butterfly = Engine::Instantiate(flyingEffect.Readable(), from, Engine::Quaternion(1, 0, 0, 0));
    CombineWithTrigger(butterfly);
    if (Engine::SceneObject* body = TransformExtensions::FindRecursively(butterfly, "Butterfly")) {
        const Vector3 way = to - body->Position();
        // An angle of 0 points up. A way straight to the right gives atan2(-1, 0), which is -90
        // degrees; one to the left gives 90.
        body->SetLocalEuler({0, 0, glm::degrees(std::atan2(-way.x, way.y))});
    }

    // The flight itself takes 0.9 of flyDuration. With flyDuration 1 the burst shows at 0.7 s and
    // the landing comes at 0.9 s; with 3 both fall at 2.7 s, and beyond that the burst comes after
    // the landing.
    Engine::After(this, flyDuration - HitEffectLead, [this, to] { QP_Utils::ShowFor(hitEffect, to, HitEffectLife); });

    const Engine::Ref<Engine::SceneObject> flier = butterfly;
    const Engine::Ref<Match3BoardElement> goal = target;
    Engine::Value(this, 0.0f, 1.0f, flyDuration * 0.9f,
                  [flier, from, to](float way) {
                      if (!flier) return;
                      // The scale goes from 1 to 2 at the middle and back to 1.
                      flier->SetPosition(glm::mix(from, to, way));
                      flier->SetLocalScale(1 + std::sin(way * glm::pi<float>()));  // nearer to the eye halfway
                  })
        .SetEase(Engine::Ease::InOutQuad)
        .OnComplete({this, [this, flier, goal] { Land(goal, flier); }});
}

void QP_ObjectiveDestroyerElementEffect::Land(Match3BoardElement* target, Engine::SceneObject* butterfly) {
    SoundManager::Play(SoundEvents::TILE_ACTIVATION_OBJECTIVE_DESTROYER_FINISH);
    // The target may have gone during the flight; the rest must still run for the butterfly and
    // the count.
    if (target) {
        // A target can also be one of the cells held around the origin. Its entry goes before it
        // is destroyed, so no later pass over elementHolds meets it.
        std::erase_if(elementHolds, [target](const ElementHold& hold) { return hold.IsOn(target); });
        // The highlight is turned off just below, so the cell need not be cleared again by
        // FlyToObjective.
        if (const auto* tile = Engine::As<DefaultTile>(target))
            std::erase(startBoardPieces, Engine::Ref<Match3BoardPiece>(tile->BoardPiece()));
        target->Highlight(false, false);
        DestroyTile(target);
    }
    if (butterfly) {
        const Engine::Ref<Engine::SceneObject> leaving = butterfly;
        // The butterfly grows and fades for half a second more, but the count does not wait for
        // that.
        Engine::ScaleTo(butterfly, 2, 0.5f).OnComplete([leaving] { Engine::Destroy(leaving); });
        for (auto* picture : butterfly->GetAllInChildren<Engine::SpriteRenderer>()) Engine::Fade(picture, 0, 0.5f);
    }
    // Outside both tests, so that a lost target or butterfly still counts as landed.
    flying--;
}
