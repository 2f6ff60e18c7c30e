#pragma once

#include <bitset>
#include <optional>

#include "engine/input/Pointer.h"
#include "minigames/MiniGameActivity.h"

namespace Engine {
class Camera;
}

// The glass under the finger. It follows one pointer at a time; a tap is a stroke too.
class CleanImage : public Engine::Component,
                   public Engine::PointerDownHandler,
                   public Engine::PointerUpHandler,
                   public Engine::DragHandler,
                   public Engine::EndDragHandler {
public:
    Engine::Event<Engine::Vector3> onDrag;  // in widths and heights of the glass, from its pivot
    Engine::Event<> onDragEnd;

    void OnPointerDown(const Engine::Pointer& pointer) override;
    void OnPointerUp(const Engine::Pointer& pointer) override;
    void OnDrag(const Engine::Pointer& pointer) override;
    void OnEndDrag(const Engine::Pointer& pointer) override;

private:
    std::optional<int> currentPointerId;

    BOOST_DESCRIBE_CLASS(CleanImage, (Engine::Component), (), (), ())
};

// A dirty window is wiped. A camera that never clears its picture keeps the brush's path, and there the clean glass
// shows. The stroke that brings the touched cells to more than half wins, and the rest clears by itself.
class CleanTheWindowMinigame : public MiniGameActivity {
public:
    void PrepareToShow() override;
    void StartActivity() override;
    void EndActivity() override;
    Engine::SceneObject* ItemTransformToHighlight() override { return cleanImage->Host(); }
    void OnLateUpdate() override;

private:
    static constexpr int checkW = 3, checkH = 2;

    void OnImageDrag(Engine::Vector3 position);
    void OnImageDragEnd();
    void DrawStrokeTo(Engine::Vector3 position);

    Engine::Ref<CleanImage> cleanImage;
    Engine::Ref<Engine::Camera> cleanCamera;
    Engine::Ref<Engine::SceneObject> cleanPencil;  // the brush; to its parent the glass is 1 wide and 1 high
    Engine::Ref<Engine::SceneObject> cloth;        // what the player sees of it, during a stroke

    std::bitset<checkW * checkH> cleanPortion;
    bool dragEnded = true;

    BOOST_DESCRIBE_CLASS(CleanTheWindowMinigame, (MiniGameActivity), (), (),
                         (cleanImage, cleanCamera, cleanPencil, cloth))
};
