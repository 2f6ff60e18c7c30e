#pragma once

#include "engine/Component.h"

namespace Engine {

enum class LayoutAlignment {
    UpperLeft,
    UpperCentre,
    UpperRight,
    MiddleLeft,
    MiddleCentre,
    MiddleRight,
    LowerLeft,
    LowerCentre,
    LowerRight
};
BOOST_DESCRIBE_ENUM(LayoutAlignment, UpperLeft, UpperCentre, UpperRight, MiddleLeft, MiddleCentre, MiddleRight,
                    LowerLeft, LowerCentre, LowerRight)

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;

    friend bool operator==(const Padding&, const Padding&) = default;
    BOOST_DESCRIBE_STRUCT(Padding, (), (left, right, top, bottom))
};

// Places the active children of its object that have a rectangle. Their anchors don't count then.
class LayoutGroup : public Component {
public:
    Engine::Padding Padding() const { return padding; }
    void SetPadding(Engine::Padding value);
    Vector2 Spacing() const { return spacing; }
    void SetSpacing(Vector2 value);
    LayoutAlignment Alignment() const { return alignment; }
    void SetAlignment(LayoutAlignment value);

    // The space that its children and its padding take.
    Vector2 PreferredSize() const;
    float PreferredWidth() const { return PreferredSize().x; }
    float PreferredHeight() const { return PreferredSize().y; }

    void OnEnable() override;
    void OnDisable() override;

protected:
    friend class Rect;

    void Changed() const;
    std::vector<Rect*> Elements() const;
    // Where each element goes, lower left corner and size, in a content area whose upper left corner is the origin.
    // Gives the size that they take together.
    virtual Vector2 Arrange(const std::vector<Rect*>& elements, Vector2 room, std::vector<Area>* places) const = 0;

    Engine::Padding padding;
    Vector2 spacing{0, 0};
    LayoutAlignment alignment = LayoutAlignment::MiddleCentre;

private:
    void Place(Vector2 size) const;

    BOOST_DESCRIBE_CLASS(LayoutGroup, (Component), (Padding, SetPadding, Spacing, SetSpacing, Alignment, SetAlignment),
                         (padding, spacing, alignment), ())
};

// Side by side, from left to right. Stretched elements share the room that is left.
class RowGroup : public LayoutGroup {
public:
    bool Stretch() const { return stretch; }
    void SetStretch(bool value);

protected:
    Vector2 Arrange(const std::vector<Rect*>& elements, Vector2 room, std::vector<Area>* places) const override;

private:
    bool stretch = false;

    BOOST_DESCRIBE_CLASS(RowGroup, (LayoutGroup), (Stretch, SetStretch), (), (stretch))
};

// One below the other, from the top. Stretched elements are as wide as the group.
class ColumnGroup : public LayoutGroup {
public:
    bool Stretch() const { return stretch; }
    void SetStretch(bool value);

protected:
    Vector2 Arrange(const std::vector<Rect*>& elements, Vector2 room, std::vector<Area>* places) const override;

private:
    bool stretch = false;

    BOOST_DESCRIBE_CLASS(ColumnGroup, (LayoutGroup), (Stretch, SetStretch), (), (stretch))
};

// Cells of one size, row by row.
class GridGroup : public LayoutGroup {
public:
    Vector2 CellSize() const { return cellSize; }
    void SetCellSize(Vector2 value);
    // How many cells a row has; 0 means as many as fit.
    int ConstraintCount() const { return constraintCount; }
    void SetConstraintCount(int value);

protected:
    Vector2 Arrange(const std::vector<Rect*>& elements, Vector2 room, std::vector<Area>* places) const override;

private:
    Vector2 cellSize{100, 100};
    int constraintCount = 0;

    BOOST_DESCRIBE_CLASS(GridGroup, (LayoutGroup), (CellSize, SetCellSize, ConstraintCount, SetConstraintCount), (),
                         (cellSize, constraintCount))
};

}  // namespace Engine
