/*
 * Keeps a canvas in front of its camera, sized and scaled so that the reference area fits into the
 * view. Nested canvases look up the chain to the root for their camera and pixel size. Late in
 * each frame a root notes the current main camera, then invalidates all rects and refreshes its
 * own tree, in that order.
 */
#include "engine/ui/Canvas.h"

#include "engine/drawing/Camera.h"
#include "engine/ui/Rect.h"

namespace Engine {

// After everything that moves cameras or elements, so that all of it is drawn where it belongs.
REGISTER_CLASS(Canvas, .Order(10000).Single().Requires<Rect>())

Engine::Camera* Canvas::Camera() const {
    // The root's own camera comes first, then the main one noted this frame while it is active,
    // then a fresh lookup.
    const Canvas& root = RootCanvas();
    if (root.camera) return root.camera;
    return root.main && root.main->ActiveAndEnabled() ? static_cast<Engine::Camera*>(root.main) : MainCamera();
}

void Canvas::SetCamera(Engine::Camera* value) {
    camera = value;
}

Canvas* Canvas::Above() const {
    const SceneObject* parent = Host()->Parent();
    return parent ? parent->GetInParents<Canvas>() : nullptr;
}

const Canvas& Canvas::RootCanvas() const {
    const Canvas* canvas = this;
    while (const Canvas* above = canvas->Above()) canvas = above;
    return *canvas;
}

float Canvas::PixelSize() const {
    // Fit scales the canvas evenly, so x speaks for all axes.
    return RootCanvas().Host()->Scale().x;
}

void Canvas::Fit() const {
    const Engine::Camera* view = Camera();
    const auto* rect = Get<Rect>();
    // Fit runs whenever a size is read, and the steps below work on the rect; the flag stops a
    // call from within.
    if (!view || !rect || isFitting) return;
    isFitting = true;
    // The height in view at the plane: 60 degrees at distance 10 give 2 * 10 * tan(30°), about
    // 11.55.
    const float height = 2 * (view->IsOrthographic() ? view->OrthographicSize()
                                                     : planeDistance * std::tan(glm::radians(view->FieldOfView()) / 2));
    const Vector2 seen{height * view->Aspect(), height};
    // The smaller ratio lets both sides fit. With 1080 x 1920, a view of 9 x 19.2 units gives
    // min(0.00833, 0.01), and the rect becomes 1080 x 2304.
    const float pixelSize = std::min(seen.x / referenceSize.x, seen.y / referenceSize.y);
    if (pixelSize > 0) {
        SceneObject* host = Host();
        const SceneObject* eye = view->Host();
        const SceneObject* parent = host->Parent();
        const Vector3 position = eye->Position() + eye->Forward() * planeDistance;
        const Vector3 above = parent ? parent->Scale() : One;
        const Vector2 size = seen / pixelSize;
        if (rect->currentSize != size) rect->Resize(size);
        rect->MoveTo(parent ? parent->PointToLocal(position) : position);
        if (host->Rotation() != eye->Rotation()) host->SetRotation(eye->Rotation());
        // Divided by the parent's scale, so that the scale in the world comes out as pixelSize.
        host->SetLocalScale(Vector3(pixelSize, pixelSize, pixelSize) / above);
    }
    isFitting = false;
}

void Canvas::OnLateUpdate() {
    if (!IsRoot()) return;
    main = MainCamera();
    // Clips write into the members of elements without a word.
    Rect::InvalidateAll();
    Rect::RefreshTree(Host());
}

}  // namespace Engine
