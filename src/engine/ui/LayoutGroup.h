#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {

class Rect;

BOOST_DEFINE_ENUM_CLASS(LayoutAlignment, UpperLeft, UpperCentre, UpperRight, MiddleLeft, MiddleCentre, MiddleRight,
                        LowerLeft, LowerCentre, LowerRight)

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;

    friend bool operator==(const Padding&, const Padding&) = default;
    BOOST_DESCRIBE_CLASS(Padding, (), (left, right, top, bottom), (), ())
};

// Places the active children of its object that have a rectangle, whatever their anchors. One that is moved by somebody
// else stays there until something in the group changes.
class LayoutGroup : public Component {
public:
    Engine::Padding Padding() const { return padding; }
    void SetPadding(Engine::Padding value);
    Vector2 Spacing() const { return spacing; }
    void SetSpacing(Vector2 value);
    LayoutAlignment Alignment() const { return alignment; }
    void SetAlignment(LayoutAlignment value);

    // The space that its children and its padding take; with a width, what they take in a group so wide.
    Vector2 PreferredSize(float width = 0) const;
    float PreferredWidth() const { return PreferredSize().x; }
    float PreferredHeight() const { return PreferredSize().y; }

    void OnEnable() override;
    void OnDisable() override;

protected:
    struct Element {
        Ref<Rect> rect;
        Vector2 wanted{0, 0};
        Area place;  // from the group's upper left corner
    };

    // Puts the elements side by side from the origin, right and down, and gives the size that they take together. The
    // room is 0 when it is not known yet.
    virtual Vector2 Arrange(std::vector<Element>& elements, Vector2 room) const = 0;
    // How wide an element has to be; 0 leaves it to the element.
    virtual float WidthFor(float /*room*/) const { return 0; }
    // What else its arrangement depends on.
    virtual Vector2 Shape() const { return {0, 0}; }
    void Changed() const;

private:
    friend class Rect;

    template <class F>
    void ForElements(float room, F&& visit) const;
    std::vector<Element> Elements(float room) const;
    bool IsMadeFor(Vector2 size, float room) const;
    void Place(Vector2 size) const;

    Engine::Padding padding;
    Vector2 spacing{0, 0};
    LayoutAlignment alignment = LayoutAlignment::MiddleCentre;

    // The last arrangement, and what it was made for.
    struct Made {
        std::vector<Element> elements;
        Vector2 size{-1, -1};
        Vector2 spacing{0, 0};
        Vector2 shape{0, 0};
        Engine::Padding padding;
        LayoutAlignment alignment{};
    };
    mutable Made made;

    BOOST_DESCRIBE_CLASS(LayoutGroup, (Component), (), (), (padding, spacing, alignment))
};

// Side by side, from left to right.
class RowGroup : public LayoutGroup {
protected:
    Vector2 Arrange(std::vector<Element>& elements, Vector2 room) const override;

    BOOST_DESCRIBE_CLASS(RowGroup, (LayoutGroup), (), (), ())
};

// One below the other, from the top.
class ColumnGroup : public LayoutGroup {
public:
    // Whether its elements are made as wide as the group.
    bool Stretch() const { return stretch; }
    void SetStretch(bool value);

protected:
    Vector2 Arrange(std::vector<Element>& elements, Vector2 room) const override;
    float WidthFor(float room) const override { return stretch ? room : 0; }
    Vector2 Shape() const override { return {stretch ? 1 : 0, 0}; }

private:
    bool stretch = false;

    BOOST_DESCRIBE_CLASS(ColumnGroup, (LayoutGroup), (), (), (stretch))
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
    Vector2 Arrange(std::vector<Element>& elements, Vector2 room) const override;
    Vector2 Shape() const override { return cellSize + Vector2(0, constraintCount * 65536.0f); }

private:
    Vector2 cellSize{100, 100};
    int constraintCount = 0;

    BOOST_DESCRIBE_CLASS(GridGroup, (LayoutGroup), (), (), (cellSize, constraintCount))
};

}  // namespace Engine
