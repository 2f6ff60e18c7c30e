#pragma once

#include <array>

#include "engine/Component.h"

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
    // Both at once.
    Vector2 Anchor() const { return anchorMin; }
    void SetAnchor(Vector2 value);
    // The point of this rectangle that stands at the object's position.
    Vector2 Pivot() const { return pivot; }
    void SetPivot(Vector2 value);
    // From the anchor to the pivot.
    Vector2 Offset() const { return offset; }
    void SetOffset(Vector2 value);
    // Its size; where the anchors lie apart, what it is larger than the distance between them. "Size" in files.
    Vector2 SizeBeyondAnchors() const { return size; }
    void SetSizeBeyondAnchors(Vector2 value);
    // From each anchor to the corner that belongs to it.
    Vector2 OffsetMin() const { return offset - size * pivot; }
    void SetOffsetMin(Vector2 value);
    Vector2 OffsetMax() const { return offset + size * (Vector2(1, 1) - pivot); }
    void SetOffsetMax(Vector2 value);
    // Takes its size from the text or the group that it holds.
    bool FitWidth() const { return fitWidth; }
    void SetFitWidth(bool value);
    bool FitHeight() const { return fitHeight; }
    void SetFitHeight(bool value);

    // As it is now, whatever the anchors.
    Vector2 Size() const;
    void SetSize(Vector2 value);
    // In the object's own space, where the pivot is the origin.
    Area LocalArea() const;
    // In the world, from the lower left one clockwise: lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> WorldCorners() const;
    Engine::Bounds WorldBounds() const;
    bool ContainsLocal(Vector2 point) const { return LocalArea().Contains(point); }

    // The canvas that this rectangle belongs to, or none.
    Engine::Canvas* Canvas() const;
    // Lets it, and all that lies in it, be laid out anew when next asked for.
    void Invalidate() const;

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    void BeforeRead() override { Refresh(); }
    void AfterMove() override;

private:
    friend class Canvas;
    friend class LayoutGroup;

    void Refresh() const;
    Area ParentArea() const;
    Rect* ParentRect() const;
    void TellGroups() const;

    Vector2 anchorMin{0.5f, 0.5f};
    Vector2 anchorMax{0.5f, 0.5f};
    Vector2 pivot{0.5f, 0.5f};
    Vector2 offset{0, 0};
    Vector2 size{100, 100};
    bool fitWidth = false;
    bool fitHeight = false;

    mutable Vector2 laidOut{0, 0};  // the size as it is now
    mutable bool stale = true;
    mutable bool refreshing = false;

    BOOST_DESCRIBE_CLASS(Rect, (Component),
                         (AnchorMin, SetAnchorMin, AnchorMax, SetAnchorMax, Anchor, SetAnchor, Pivot, SetPivot, Offset,
                          SetOffset, SizeBeyondAnchors, SetSizeBeyondAnchors, OffsetMin, SetOffsetMin, OffsetMax,
                          SetOffsetMax, FitWidth, SetFitWidth, FitHeight, SetFitHeight),
                         (), (anchorMin, anchorMax, pivot, offset, size, fitWidth, fitHeight))
};

}  // namespace Engine
