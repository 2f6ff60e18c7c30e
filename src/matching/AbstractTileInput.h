#pragma once

#include <functional>

#include "core/Framework.h"
#include "core/Singleton.h"
#include "engine/input/Pointer.h"

namespace Gemvale::Core::Input {

// Turns gestures on the board into moves. It can be switched off by many at once, and while a power-up waits for a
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

    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override;

    // Counted. Whoever has a reason to disable it keeps a TileInputHold.
    void DisableInput();
    void EnableInput();
    bool IsEnabled() const;
    void SetInputCollisionLayers(int layerMask, bool enable);
    void DeactivateDrag();
    void ActivateDrag();
    void RaiseOnTapGestureRecognized(const Engine::Pointer& data);
    void RaiseOnGestureRecognized(AbstractTileInput* tileInput);

    virtual void OnDragGesture(const Engine::Pointer& data) = 0;
    virtual void OnTapGesture(const Engine::Pointer& data) = 0;

protected:
    Engine::Ref<Match3BoardGameLogic> boardGameLogic;
    int inputDisableLock = 0;
    int dragLock = 0;

private:
    BOOST_DESCRIBE_CLASS(AbstractTileInput, (Singleton<AbstractTileInput>),
                         (corvidGestureRecognizer, NameLayerTile, NameLayerBoard), (), ())
};

}  // namespace Gemvale::Core::Input
