#include "engine/ui/Graphic.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Layers.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Rect.h"

namespace Engine {

REGISTER_CLASS(Graphic, .Requires<Engine::Rect>())

Rect* Graphic::Rect() const {
    return Get<Engine::Rect>();
}

Canvas* Graphic::Canvas() const {
    return GetInParents<Engine::Canvas>();
}

bool Graphic::IsHit(Vector2 local) const {
    return Rect()->LocalArea().Contains(local);
}

DrawPlace Graphic::Place(const Camera& camera) const {
    DrawPlace place;
    place.layer = Host()->Layer();
    const Vector3 position = Host()->Position();
    const Engine::Canvas* canvas = Canvas();
    if (!canvas) {
        place.distance = camera.DistanceTo(position);
        return place;
    }
    // All of a canvas is as far away as its plane, but for what steps forward on it.
    const Engine::Canvas& sorting = canvas->Sorting();
    const SceneObject* plane = canvas->RootCanvas().Host();
    place.sortingLayer = std::max(0, SortingLayerIndex(sorting.SortingLayer()));
    place.order = sorting.Order();
    const float step = glm::dot(position - plane->Position(), plane->Forward());
    // Rounded, or elements on one plane would be told apart by the last digit.
    place.distance = camera.DistanceTo(plane->Position()) + std::round(step * 1024) / 1024;
    return place;
}

bool Graphic::IsSeenBy(const Camera& camera) const {
    if (!camera.Sees(Host()->Layer())) return false;
    const Engine::Canvas* canvas = Canvas();
    if (!canvas) return true;
    return canvas->Enabled() && canvas->RootCanvas().Enabled() && canvas->Camera() == &camera;
}

void Graphic::Draw(DrawList& list) {
    Engine::Colour shown = colour * tint;
    shown.a *= CanvasGroup::AlphaAt(Host());
    if (shown.a <= 0) return;
    const Area area = Rect()->LocalArea();
    if (area.size.x <= 0 || area.size.y <= 0) return;
    list.Begin(Place(list.View()));
    DrawInto(list, area, shown);
}

}  // namespace Engine
