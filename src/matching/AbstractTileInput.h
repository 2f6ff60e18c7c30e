#pragma once

#include <functional>

#include "core/Framework.h"
#include "core/LockCounter.h"
#include "core/Singleton.h"
#include "engine/input/Pointer.h"

namespace Gemvale::Core::Input {

// Turns gestures on the board into moves. Many can hold it back at once, and while a power-up waits for a
// cell, swipes are ignored and taps are handed to whoever listens.
class AbstractTileInput : public Singleton<AbstractTileInput> {
public:
    // Selected tile, destination or none, direction; false forbids the move. Count stands for a tap.
    using InputFilterDelegate = std::function<bool(DefaultTile*, DefaultTile*, TileMoveDirection)>;

    static inline Engine::Event<const Engine::Pointer&> OnTapGestureRecognized;
    static inline Engine::Event<bool> OnInputStateChanged;
    static inline Engine::Event<AbstractTileInput*> OnGestureRecognized;

    InputFilterDelegate InputFilter;
    Engine::Ref<::CorvidGestureRecognizer> corvidGestureRecognizer;
    std::string NameLayerTile = "Tile";
    std::string NameLayerBoard = "Board";

    AbstractTileInput();
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override;

    // Keeps the player's hands off the board for as long as it lives. Whoever has a reason keeps one of its own, so
    // that nobody has to know who else has one.
    static Match3Engine::LockHold Hold();
    // The same, counted by hand.
    void DisableInput() { inputLock.Lock(); }
    void EnableInput() { inputLock.Unlock(); }
    bool IsEnabled() const;

    // As long as it lives, swipes are ignored, and taps are handed to whoever listens.
    static Match3Engine::LockHold HoldDrag();
    // The same, counted by hand; the first for the layer of the tiles only.
    void SetInputCollisionLayers(int layerMask, bool enable);
    void DeactivateDrag() { dragLock.Lock(); }
    void ActivateDrag() { dragLock.Unlock(); }

    void RaiseOnTapGestureRecognized(const Engine::Pointer& data);
    void RaiseOnGestureRecognized(AbstractTileInput* tileInput);

    virtual void OnDragGesture(const Engine::Pointer& data) = 0;
    virtual void OnTapGesture(const Engine::Pointer& data) = 0;

protected:
    Engine::Ref<Match3BoardGameLogic> boardGameLogic;
    Match3Engine::LockCounter dragLock;

private:
    void FollowLock(Match3Engine::LockCounter* lock);

    Match3Engine::LockCounter inputLock;

    BOOST_DESCRIBE_CLASS(AbstractTileInput, (Singleton<AbstractTileInput>),
                         (corvidGestureRecognizer, NameLayerTile, NameLayerBoard), (), ())
};

}  // namespace Gemvale::Core::Input
