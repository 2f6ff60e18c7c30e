/*
 * Runs the life of a board element: finding its parts, being owned, locked, hit and destroyed.
 * Destroy takes one health through PreDestroy; while some is left it ends there, and at zero the
 * view plays its end, whose callback leads on to BoardElementDestroy and FinishDestroy. OnDestroy
 * covers an object that goes earlier, so that whoever waits still gets an answer. Locks are held
 * twice, in lockerObjects and as registrations with LockChecker, and both must change together.
 */
#include "elements/Match3BoardElement.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/level/LockChecker.h"
#include "board/level/StabilityChecker.h"
#include "board/spawning/BoardDataProvider.h"
#include "core/Debug.h"
#include "elements/Move.h"
#include "elements/Score.h"
#include "elements/Sound.h"
#include "elements/View.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "engine/objects/Scene.h"
#include "engine/physics/Collider.h"
#include "services/AssetPath.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(Match3BoardElement)

void Match3BoardElement::OnCreate() {
    cachedCollider = Get<Engine::Collider>();
}

void Match3BoardElement::OnDestroy() {
    // Set before the events go out, so that a second pass, even one begun by a listener, announces
    // nothing again.
    if (!wasOnAnyElementDestroyedRaised) {
        wasOnAnyElementDestroyedRaised = true;
        OnAnyElementDestroyed(this);
        OnAnyElementDestroyedNonStatic(this);
    }
    // Before the busy locks: the board that comes to rest there asks whether anything is still locked.
    DropLocks();
    RemoveComponents();
    if (auto* stability = StabilityChecker::Existing()) stability->CleanLocksForObject(this);
    FinishDestroy();
}

BoardData* Match3BoardElement::Board() const {
    // A failed search is not remembered, so an element that gets its parent later still finds its
    // board.
    if (!boardData) boardData = GetInParents<BoardData>();
    return boardData;
}

void Match3BoardElement::SetBoard(BoardData* value) {
    boardData = value;
}

void Match3BoardElement::SetIsDestroying(bool value) {
    isDestroying = value;
    activeForMatch = !value;
}

void Match3BoardElement::SetIsSelected(bool value) {
    isSelected = value;
    RaiseOnAnyElementSelected(value);
}

void Match3BoardElement::InitComponent(bool forceInit) {
    if (initialized && !forceInit) return;
    LockChecker::Preload();
    initialized = true;

    if (!movement) movement = Get<Move>();
    if (!view) view = GetInChildren<View>(true);
    // Without a view among the children one is made from viewPrefab, at the origin of this object.
    // If that fails too, the element works on without a view.
    if (!view) {
        if (auto* source = AssetPath::Load<Engine::SceneObject>(viewPrefab)) {
            Engine::SceneObject* made = Engine::Instantiate(source, Host());
            made->SetLocalPosition(Engine::Zero);
            view = made->GetInChildren<View>(true);
        }
    }
    if (movement) movement->Init(this, forceInit);
    if (view) view->Init(this, forceInit);
    if (!score) score = Get<Score>();
    if (score) score->Init(this, forceInit);
    RaiseOnAnyElementCreated();
}

void Match3BoardElement::Select(bool select, bool /*autoSelect*/) {
    isSelected = select;
    RaiseOnAnyElementSelected(select);
}

void Match3BoardElement::Retain(Engine::Object* newOwner, bool forceRetain) {
    if (owner && !forceRetain) {
        Debug::LogWarning("WARNING - Can not RETAIN ", Name(), " - for - ", newOwner, ", its now retained by: ", owner);
        return;
    }
    // A forced new owner shuts the old one out: Release refuses whoever is not the current owner.
    owner = newOwner;
}

void Match3BoardElement::Release(Engine::Object* oldOwner) {
    if (owner != oldOwner) {
        Debug::LogWarning("WARNING - Can not RELEASE ", Name(), " - for - ", oldOwner,
                          ", its now retained by: ", owner);
        return;
    }
    owner = nullptr;
}

bool Match3BoardElement::CanBeManaged() const {
    return !IsLocked() && !isDestroying;
}

bool Match3BoardElement::IsLockedBy(const Engine::Object* locker) const {
    return std::find(lockerObjects.begin(), lockerObjects.end(), Engine::Ref<Engine::Object>(locker)) !=
           lockerObjects.end();
}

void Match3BoardElement::Lock(Engine::Object* locker) {
    if (IsLockedBy(locker)) {
        Debug::LogError("Trying to LOCK element, but just locked: ", this, " -> ", locker);
        return;
    }
    lockerObjects.push_back(locker);
    // One registration for each locker, not for each element: three lockers make three, which
    // Unlock or DropLocks must take back one by one.
    if (LockChecker* checker = LockChecker::Instance()) checker->RegisterLock(this);
    OnElementLocked();
}

void Match3BoardElement::Unlock(Engine::Object* locker) {
    if (!IsLockedBy(locker)) {
        Debug::LogError("Trying to UNLOCK element, but not locked before: ", this, " -> ", locker);
        return;
    }
    // Erased before the event, so that listeners and overrides see IsLocked as it is now; it stays
    // true while another locker is left.
    std::erase(lockerObjects, Engine::Ref<Engine::Object>(locker));
    if (auto* locks = LockChecker::Existing()) locks->UnregisterLock(this);
    OnElementUnlocked();
}

void Match3BoardElement::UnlockForGoneLockers() {
    if (std::all_of(lockerObjects.begin(), lockerObjects.end(), [](const auto& locker) { return bool(locker); }))
        return;
    // A copy is walked, because Unlock erases from lockerObjects.
    for (const auto& locker : std::vector(lockerObjects)) {
        if (!locker) Unlock(locker.Readable());
    }
}

// An element that goes while it is locked, as a tile that another one replaces, must not hold up the level's end.
void Match3BoardElement::DropLocks() {
    // Emptied in one step and without OnElementUnlocked; the count then gives back as many
    // registrations as there were lockers.
    const std::size_t count = std::exchange(lockerObjects, {}).size();
    if (count == 0 || !LockChecker::IsInstanceValid()) return;
    for (std::size_t i = 0; i < count; i++) LockChecker::Instance()->UnregisterLock(this);
}

bool Match3BoardElement::CanBeDestroyed(Engine::Object* source) const {
    // A set sourceDestroy marks a hit in progress, so a hit from within its own events is refused.
    return CanBeManaged() && (!owner || owner == source) && !sourceDestroy && IsDestructible();
}

bool Match3BoardElement::Destroy(Engine::Object* _destroyer, bool destroyGO, bool useEffect, Engine::Action OnFinish) {
    if (CanBeDestroyed(_destroyer)) {
        // Set before PreDestroy, since Hit hands it to the view.
        sourceDestroy = _destroyer;
        if (PreDestroy()) {
            destroyer = _destroyer;
            isDestroying = true;
            RaiseOnStartElementDestroy();
            if (useEffect && destroyEffectPrefab) PlayDestructionEffect(InstanceDestructionEffect(this), {});
            isViewEnding = true;
            // Stored before DestroyView, which without a view runs its callback at once and needs
            // OnFinish to be in place.
            onDestroyFinished = std::move(OnFinish);
            DestroyView(useEffect, destroyGO, Engine::Action(this, [this, destroyGO] {
                            if (!std::exchange(isViewEnding, false)) return;
                            BoardElementDestroy(destroyGO);
                            FinishDestroy();
                        }));
            return isDestroying;
        }
        // Not destroyed by this hit, so the next must be let in. With health 3 the first two hits
        // end here and the third destroys.
        sourceDestroy = nullptr;
    }
    OnFinish();
    return isDestroying;
}

// Whoever waits for the destruction hears of it once, also when the object goes before its view has ended.
void Match3BoardElement::FinishDestroy() {
    // Emptied before it runs, so that OnDestroy or a nested call finds nothing left to run.
    std::exchange(onDestroyFinished, {})();
}

bool Match3BoardElement::PreDestroy() {
    // The lock is asked first, so a locked element loses no health.
    return !IsLocked() && TakeHealth();
}

bool Match3BoardElement::TakeHealth() {
    // Health 2 becomes 1 and gives false, 1 becomes 0 and gives true; at 0 nothing is taken or
    // reported.
    if (health <= 0) return false;
    health--;
    Hit();
    return health == 0;
}

void Match3BoardElement::Hit() {
    OnHit(health);
    if (view) view->Hit(sourceDestroy, {});
}

void Match3BoardElement::DestroyView(bool useEffect, bool /*destroyGO*/, Engine::Action OnViewDestroyFinish) {
    if (!view) {
        OnViewDestroyFinish();
        return;
    }
    view->DestroyView(sourceDestroy, useEffect,
                      [OnViewDestroyFinish](BoardElementComponent*) { OnViewDestroyFinish(); });
}

void Match3BoardElement::BoardElementDestroy(bool destroyGO) {
    if (score) score->AddScore();
    RemoveComponents();
    if (destroyGO) ForceDestroySceneObject();
}

void Match3BoardElement::ForceDestroySceneObject() {
    // The event goes out first, so its listeners may already have ended the object; hence the
    // check after it. An element not marked as being destroyed keeps its object.
    EndDestroy();
    if (!IsAlive() || !isDestroying) return;
    Engine::Destroy(Host());
    OnDestroyed();
}

void Match3BoardElement::EndDestroy() {
    OnEndElementDestroy(this);
}

void Match3BoardElement::ElementAffectedBy(AbstractDestroyElementEffect*) {}

void Match3BoardElement::Highlight(bool /*illuminate*/, bool /*temporal*/) {}

AbstractDestroyElementEffect* Match3BoardElement::InstanceDestructionEffect(Match3BoardElement* elementPosition) {
    BoardData* board = BoardData::Current();
    if (!board || !board->Provider()) return nullptr;
    AbstractDestroyElementEffect* effect = board->Provider()->GetDestroyEffect(destroyEffectPrefab);
    if (effect) effect->Host()->SetPosition(elementPosition->Host()->Position());
    return effect;
}

void Match3BoardElement::PlayDestructionEffect(AbstractDestroyElementEffect* destructionInstance,
                                               Engine::Action endCallback) {
    // endCallback does not run in this case, so nothing may depend on it alone.
    if (!destructionInstance) return;
    destructionInstance->Init({});
    destructionInstance->Execute(this, [endCallback](AbstractDestroyElementEffect*) { endCallback(); });
}

void Match3BoardElement::RaiseOnAnyElementCreated() {
    OnAnyElementCreated(this);
}
void Match3BoardElement::RaiseOnStartElementDestroy() {
    OnStartElementDestroy(this);
}
void Match3BoardElement::RaiseOnStartElementHit() {
    OnStartElementHit(this);
}
void Match3BoardElement::RaiseOnStartElementDetach() {
    OnStartElementDetach(this);
}
void Match3BoardElement::RaiseOnAnyElementSelected(bool selected) {
    OnAnyElementSelected(this, selected);
}

}  // namespace Gemvale::Core::BoardElement
