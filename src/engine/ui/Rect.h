#pragma once

#include <array>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {

class Canvas;

// Gives a scene object a size, and a place that follows its parent's: the anchors are points of the parent's rectangle,
// as fractions from its lower left corner. Below a canvas all lengths are reference pixels. Whatever is read is up to
// date; nothing has to be laid out first.
class Rect : public Component, public SceneObject::Placement {
public:
    ~Rect() override;

    Vector2 AnchorMin() const { return anchorMin; }
    void SetAnchorMin(Vector2 value);
    Vector2 AnchorMax() const { return anchorMax; }
    void SetAnchorMax(Vector2 value);
    // Both in one point.
    Vector2 Anchor() const { return anchorMin; }
    void SetAnchor(Vector2 value);
    // The point of this rectangle that stands at the object's position.
    Vector2 Pivot() const { return pivot; }
    void SetPivot(Vector2 value);
    // From the anchor to the pivot.
    Vector2 Offset() const { return offset; }
    void SetOffset(Vector2 value);
    // From each anchor to the corner that belongs to it.
    Vector2 OffsetMin() const { return offset - size * pivot; }
    void SetOffsetMin(Vector2 value);
    Vector2 OffsetMax() const { return offset + size * (Vector2(1, 1) - pivot); }
    void SetOffsetMax(Vector2 value);
    // Takes its size from the picture, text or group that it holds.
    void SetFit(bool width, bool height);

    // As it is now, whatever the anchors.
    Vector2 Size() const;
    void SetSize(Vector2 value);
    // In the object's own space, where the pivot is the origin.
    Area LocalArea() const;
    // In the world: lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> WorldCorners() const;
    Bounds WorldBounds() const;

    // The canvas that this rectangle belongs to, or none.
    Engine::Canvas* Canvas() const;

    // Something has changed by which rectangles are laid out. Cheap; they are when next asked for.
    static void InvalidateAll();

    void OnAttach() override;
    void OnEnable() override { Changed(); }
    void OnDisable() override { Changed(); }
    void OnDestroy() override;

    void BeforeRead() override { Refresh(); }
    void AfterMove() override;
    void OnReorder() override;

private:
    friend class Canvas;
    friend class LayoutGroup;

    void Refresh() const;
    static void RefreshTree(const SceneObject* object);
    void MoveTo(Vector3 position) const;
    void Resize(Vector2 value) const;
    Rect* ParentRect() const;
    Vector2 AnchorPoint() const;
    // The size that it wants where no anchors stretch it; for a text, in a column of this width.
    Vector2 WantedSize(float width = 0) const;
    void Changed();

    Vector2 anchorMin{0.5f, 0.5f};
    Vector2 anchorMax{0.5f, 0.5f};
    Vector2 pivot{0.5f, 0.5f};
    Vector2 offset{0, 0};
    Vector2 size{100, 100};  // where the anchors lie apart: what it is larger than the distance between them
    bool fitWidth = false;
    bool fitHeight = false;

    mutable Vector2 currentSize{0, 0};
    mutable Area place;  // in a group: where that has put it, from the parent's upper left corner
    mutable bool isPlaced = false;
    mutable std::uint64_t seen = 0;  // the state of all layout for which it was laid out

    BOOST_DESCRIBE_CLASS(Rect, (Component), (Anchor, SetAnchor, OffsetMin, SetOffsetMin, OffsetMax, SetOffsetMax), (),
                         (anchorMin, anchorMax, pivot, offset, size, fitWidth, fitHeight))
};

}  // namespace Engine
