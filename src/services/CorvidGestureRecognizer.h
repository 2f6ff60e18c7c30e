#pragma once

#include "engine/input/Pointer.h"
#include "engine/objects/Event.h"
#include "services/Singleton.h"

// Lies over the board and tells each touch as one drag or one tap. How far a finger moves before it drags is the event
// system's business; which way it went is the board's.
class CorvidGestureRecognizer : public ::Singleton<CorvidGestureRecognizer>,
                                public Engine::PointerClickHandler,
                                public Engine::BeginDragHandler,
                                public Engine::DragHandler,
                                public Engine::PointerDownHandler {
public:
    Engine::Event<const Engine::Pointer&> onDrag;
    Engine::Event<const Engine::Pointer&> onTap;

    // Also called by tutorials, which play gestures by themselves.
    void OnPointerClick(const Engine::Pointer& data) override;
    void OnBeginDrag(const Engine::Pointer& data) override;
    void OnDrag(const Engine::Pointer&) override {}  // drags begin only on what handles them
    void OnPointerDown(const Engine::Pointer& data) override;

private:
    bool dragDone = false;  // since the last press

    BOOST_DESCRIBE_CLASS(CorvidGestureRecognizer, (::Singleton<CorvidGestureRecognizer>), (), (), ())
};
