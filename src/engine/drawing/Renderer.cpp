#include "engine/drawing/Renderer.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Layers.h"
#include "engine/register/Register.h"

REGISTER_CLASS(Engine::Drawable)
REGISTER_CLASS(Engine::Renderer)

namespace Engine {

bool Drawable::IsSeenBy(const Camera& camera) const {
    return camera.Sees(Host()->Layer());
}

bool Renderer::IsVisible() const {
    if (!ActiveAndEnabled()) return false;
    const Bounds bounds = WorldBounds();
    for (const Camera* camera : AllCameras()) {
        if (camera->Enabled() && IsSeenBy(*camera) && camera->IsInView(bounds)) return true;
    }
    return false;
}

DrawPlace Renderer::Place(const Camera& camera) const {
    DrawPlace place = PlaceOf(*Host(), camera, sortingLayer, sortingOrder);
    place.lit = !shines;
    return place;
}

DrawPlace PlaceOf(const SceneObject& object, const Camera& camera, const std::string& sortingLayer, int order) {
    DrawPlace place;
    place.sortingLayer = std::max(0, SortingLayerIndex(sortingLayer));
    place.order = order;
    place.distance = camera.DistanceTo(object.Position());
    place.layer = object.Layer();
    return place;
}

Bounds BoundsOf(const glm::mat4& world, Area area) {
    Vector3 low(INFINITY), high(-INFINITY);
    for (int corner = 0; corner < 4; corner++) {
        const Vector2 at = area.min + area.size * Vector2(corner & 1, corner >> 1);
        const Vector3 point(world * glm::vec4(at, 0, 1));
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    return {(low + high) * 0.5f, high - low};
}

}  // namespace Engine
