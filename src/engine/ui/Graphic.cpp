/*
 * Decides whether a camera sees an interface element, where it stands in the drawing order and in
 * which colour it appears. Visibility, place and drawing each rest on one walk up the parents,
 * which gathers canvases and groups. Draw then leaves the shape itself to the subclass's DrawInto.
 */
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

// What the objects above it say, found in one walk.
struct Graphic::Surroundings {
    const Engine::Canvas* root = nullptr;
    const Engine::Canvas* sorting = nullptr;  // decides order and layer
    bool isShown = true;
    float alpha = 1;
};

Graphic::Surroundings Graphic::LookAround() const {
    Surroundings around;
    for (const SceneObject* object = Host(); object; object = object->Parent()) {
        for (Component* component : object->Components()) {
            if (const auto* canvas = As<Engine::Canvas>(component)) {
                // Overwritten by each canvas met on the way up, so the topmost one remains;
                // sorting keeps the first, and so nearest, that overrides.
                around.root = canvas;
                // One disabled canvas on the way up is enough to hide the element.
                around.isShown &= canvas->Enabled();
                if (!around.sorting && canvas->OverrideSorting()) around.sorting = canvas;
            } else if (const auto* group = As<CanvasGroup>(component); group && group->Enabled()) {
                around.alpha *= group->Alpha();
            }
        }
    }
    // Stays null only when there is no canvas at all, which PlaceIn finds out through root before
    // it uses sorting.
    if (!around.sorting) around.sorting = around.root;
    return around;
}

DrawPlace Graphic::PlaceIn(const Surroundings& around, const Camera& camera) const {
    DrawPlace place;
    place.layer = Host()->Layer();
    const Vector3 position = Host()->Position();
    if (!around.root) {
        place.distance = camera.DistanceTo(position);
        return place;
    }
    // All of a canvas is as far away as its plane, but for what steps forward on it.
    const SceneObject* plane = around.root->Host();
    const Vector3 centre = plane->Position();
    // Signed: an element moved against the plane's forward direction, towards the camera, gets a
    // smaller distance. A step of 0.0001 is rounded away below, since 0.1024 rounds to 0.
    const float step = glm::dot(position - centre, plane->Forward());
    place.sortingLayer = std::max(0, SortingLayerIndex(around.sorting->SortingLayer()));
    place.order = around.sorting->Order();
    // Rounded, or elements on one plane would be told apart by the last digit.
    place.distance = camera.DistanceTo(centre) + std::round(step * 1024) / 1024;
    return place;
}

DrawPlace Graphic::Place(const Camera& camera) const {
    return PlaceIn(LookAround(), camera);
}

bool Graphic::IsSeenBy(const Camera& camera) const {
    if (!camera.Sees(Host()->Layer())) return false;
    const Surroundings around = LookAround();
    // Outside a canvas the camera's layers alone decide; inside one, only the root's camera shows
    // it.
    return !around.root || (around.isShown && around.root->Camera() == &camera);
}

void Graphic::Draw(DrawList& list) {
    const Surroundings around = LookAround();
    Engine::Colour shown = colour * tint;
    shown.a *= around.alpha;
    if (shown.a <= 0) return;
    // Both this check and the one for alpha come before Begin, so an empty or invisible element
    // opens no place in the list.
    const Area area = Rect()->LocalArea();
    if (area.size.x <= 0 || area.size.y <= 0) return;
    list.Begin(PlaceIn(around, list.View()));
    DrawInto(list, area, shown);
}

}  // namespace Engine
