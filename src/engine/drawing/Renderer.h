#pragma once

#include "engine/drawing/DrawList.h"
#include "engine/objects/Component.h"

namespace Engine {

class Camera;

// A component that can be seen. It is asked once a frame for each camera, in hierarchy order, and only while it is
// active and enabled.
class Drawable : public Component {
public:
    virtual bool IsSeenBy(const Camera& camera) const;  // by the camera's layers
    // Says where it stands with list.Begin, then adds what it looks like.
    virtual void Draw(DrawList& list) = 0;

    BOOST_DESCRIBE_CLASS(Drawable, (Component), (), (), ())
};

// The box around an area of an object's own plane.
Bounds BoundsOf(const glm::mat4& world, Area area);

DrawPlace PlaceOf(const SceneObject& object, const Camera& camera, const std::string& sortingLayer, int order);

// A thing in the world that can be seen: it has a size there and a sorting layer.
class Renderer : public Drawable {
public:
    const std::string& SortingLayer() const { return sortingLayer; }
    void SetSortingLayer(std::string value) { sortingLayer = std::move(value); }
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value) { sortingOrder = value; }
    // It has a light of its own, and so keeps its colours at night.
    bool Shines() const { return shines; }
    void SetShines(bool value) { shines = value; }

    virtual Bounds WorldBounds() const = 0;
    // Whether an enabled camera has it in view. The same without a window.
    bool IsVisible() const;

protected:
    DrawPlace Place(const Camera& camera) const;

    std::string sortingLayer = "Default";
    int sortingOrder = 0;
    bool shines = false;

    BOOST_DESCRIBE_CLASS(Renderer, (Drawable), (), (sortingLayer, sortingOrder, shines), ())
};

}  // namespace Engine
