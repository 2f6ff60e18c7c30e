#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {

class Camera;
class Rect;

// A sheet of interface that fills its camera's view. Its elements count in reference pixels, of which at least
// 1080 x 1920 are always in view, whatever the window's shape, and have true positions in the world. A canvas below
// another one only gives its elements an order of their own.
class Canvas : public Component {
public:
    // None means the main camera.
    Engine::Camera* Camera() const;
    void SetCamera(Engine::Camera* value);
    // How far in front of the camera it hangs.
    float PlaneDistance() const { return planeDistance; }
    void SetPlaneDistance(float value) { planeDistance = value; }
    int Order() const { return order; }
    void SetOrder(int value) { order = value; }
    const std::string& SortingLayer() const { return sortingLayer; }
    void SetSortingLayer(std::string value) { sortingLayer = std::move(value); }
    // Nested canvases take order and layer from the one above unless they override them.
    bool OverrideSorting() const { return overrideSorting; }
    void SetOverrideSorting(bool value) { overrideSorting = value; }
    // What is always in view.
    Vector2 ReferenceSize() const { return referenceSize; }
    void SetReferenceSize(Vector2 value) { referenceSize = value; }
    float ReferenceHeight() const { return referenceSize.y; }

    bool IsRoot() const { return !Above(); }
    Canvas* Above() const;
    const Canvas& RootCanvas() const;
    // World units that one reference pixel takes.
    float PixelSize() const;

    // Follows the camera and the window; done whenever a size is read, and for all canvases late in each frame.
    void Fit() const;

    void OnLateUpdate() override;

private:
    Ref<Engine::Camera> camera;
    float planeDistance = 10;
    int order = 0;
    std::string sortingLayer = "Default";
    bool overrideSorting = false;
    Vector2 referenceSize{1080, 1920};
    Ref<Engine::Camera> main;  // the main camera in this frame
    mutable bool isFitting = false;

    BOOST_DESCRIBE_CLASS(Canvas, (Component), (), (),
                         (camera, planeDistance, order, sortingLayer, overrideSorting, referenceSize))
};

}  // namespace Engine
