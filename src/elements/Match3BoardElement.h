#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::BoardElement {

// Anything that stands on a board: the cells and the tiles. It takes hits until its health is used up, can be held by
// one owner who alone may destroy it, and frozen by any number of lockers. Every destruction goes through Destroy.
class Match3BoardElement : public Engine::Component {
public:
    // Heard of every element of every board.
    static inline Engine::Event<Match3BoardElement*> OnAnyElementCreated;
    static inline Engine::Event<Match3BoardElement*> OnAnyElementDestroyed;
    static inline Engine::Event<Match3BoardElement*> OnStartElementDestroy;
    static inline Engine::Event<Match3BoardElement*> OnEndElementDestroy;
    static inline Engine::Event<Match3BoardElement*> OnStartElementHit;
    static inline Engine::Event<Match3BoardElement*> OnStartElementDetach;
    static inline Engine::Event<Match3BoardElement*, bool> OnAnyElementSelected;

    Engine::Event<Match3BoardElement*> OnAnyElementDestroyedNonStatic;
    Engine::Event<> OnElementLocked;
    Engine::Event<> OnElementUnlocked;
    Engine::Event<> OnDestroyed;  // right after its object's end was asked for
    Engine::Callback<int> OnHit;  // with the health that is left

    // Whether matches may use it now; a tile that moves or is swapped does not take part.
    bool activeForMatch = true;
    // Who spawns or loads it with another health keeps the authored one.
    bool LockInitialHealth = false;
    std::string viewPrefab;
    Engine::Ref<Engine::SceneObject> destroyEffectPrefab;

    Engine::Ref<BoardComponent::View> view;
    Engine::Ref<BoardComponent::Move> movement;
    Engine::Ref<BoardComponent::Sound> sound;
    Engine::Ref<BoardComponent::Score> score;

    Engine::Ref<Engine::Collider> cachedCollider;
    Engine::Ref<Engine::Object> owner;
    // Source of the destruction that is under way, and of the last one that began.
    Engine::Ref<Engine::Object> sourceDestroy;
    Engine::Ref<Engine::Object> destroyer;

    void OnCreate() override;
    void OnDestroy() override;

    Data::BoardData* Board() const;  // looked up among its parents when unknown
    void SetBoard(Data::BoardData* value);
    int Health() const { return health; }
    void SetHealth(int value) { health = value; }
    bool Initialized() const { return initialized; }
    void SetInitialized(bool value) { initialized = value; }
    bool IsDestroying() const { return isDestroying; }
    void SetIsDestroying(bool value);  // also makes it unfit or fit for matches
    bool IsSelected() const { return isSelected; }
    void SetIsSelected(bool value);
    BoardCoord BoardPosition() const { return boardPosition; }
    void SetBoardPosition(BoardCoord value) { boardPosition = value; }
    void SetBoardPosition(int row, int column) { boardPosition = {row, column}; }
    bool IsRetained() const { return bool(owner); }
    bool IsLocked() const { return !lockerObjects.empty(); }
    bool IsLockedBy(const Engine::Object* locker) const;
    const std::vector<Engine::Ref<Engine::Object>>& Lockers() const { return lockerObjects; }
    // On behalf of lockers that were destroyed before they could do it.
    void UnlockForGoneLockers();
    virtual bool IsDestructible() const { return isDestructible; }
    virtual void SetIsDestructible(bool value) { isDestructible = value; }

    // One hit. The last one begins the destruction, which ends when the view has shown it. OnFinish runs exactly once,
    // at once when the hit was refused or did not destroy. Gives whether the element is being destroyed.
    bool Destroy(Engine::Object* _destroyer, bool destroyGO, bool useEffect, Engine::Action OnFinish = {});
    // With its object and its effect.
    bool Destroy(Engine::Object* destroyer) { return Destroy(destroyer, true, true); }
    void ForceDestroySceneObject();

    virtual void InitComponent(bool forceInit);
    virtual void Initiated() {}  // when the whole board has been built
    virtual void Select(bool select, bool autoSelect);
    virtual void Retain(Engine::Object* owner, bool forceRetain);
    virtual void Release(Engine::Object* owner);
    virtual bool CanBeManaged() const;
    virtual void Lock(Engine::Object* locker);
    virtual void Unlock(Engine::Object* locker);
    virtual bool CanBeDestroyed(Engine::Object* source) const;
    // Takes one health; true when the element must now go.
    virtual bool PreDestroy();
    virtual void Hit();
    virtual void BoardElementDestroy(bool destroyGO);
    virtual void EndDestroy();
    virtual void DestroyView(bool useEffect, bool destroyGO, Engine::Action OnViewDestroyFinish);
    virtual void ElementAffectedBy(Effect::AbstractDestroyElementEffect* effect);
    virtual void Highlight(bool illuminate, bool temporal);
    virtual void RemoveComponents() {}
    virtual Effect::AbstractDestroyElementEffect* InstanceDestructionEffect(Match3BoardElement* elementPosition);
    virtual void PlayDestructionEffect(Effect::AbstractDestroyElementEffect* destructionInstance,
                                       Engine::Action endCallback);
    virtual void RaiseOnAnyElementCreated();
    virtual void RaiseOnStartElementDestroy();
    virtual void RaiseOnStartElementHit();
    virtual void RaiseOnStartElementDetach();
    virtual void RaiseOnAnyElementSelected(bool selected);

protected:
    // A hit that nothing protects from.
    bool TakeHealth();

    int health = 1;
    bool isDestructible = true;
    bool initialized = false;
    bool isDestroying = false;
    bool isSelected = false;
    bool wasOnAnyElementDestroyedRaised = false;
    BoardCoord boardPosition;
    mutable Engine::Ref<Data::BoardData> boardData;
    std::vector<Engine::Ref<Engine::Object>> lockerObjects;

private:
    void DropLocks();
    void FinishDestroy();

    bool isViewEnding = false;
    Engine::Action onDestroyFinished;

    BOOST_DESCRIBE_CLASS(Match3BoardElement, (Engine::Component),
                         (Health, SetHealth, IsDestructible, SetIsDestructible, IsDestroying, IsSelected, IsLocked,
                          LockInitialHealth, viewPrefab, destroyEffectPrefab, view, movement, sound, score),
                         (health, isDestructible), ())
};

}  // namespace Gemvale::Core::BoardElement
