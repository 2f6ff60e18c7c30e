/*
 * Arranges child rects in a row, a column or a grid. Measuring and placing both collect the
 * children with their wanted sizes and let the subclass's Arrange lay them out from a top left
 * origin, with y going negative downwards. Place then shifts the result by padding and alignment,
 * writes it into the rects and remembers it, so that an unchanged layout is not made again. The
 * setters report to the group's own rect.
 */
#include "engine/ui/LayoutGroup.h"

#include "engine/ui/Rect.h"

namespace Engine {

REGISTER_ENUM(LayoutAlignment)
REGISTER_CLASS(Padding)
REGISTER_CLASS(LayoutGroup, .Requires<Rect>())
REGISTER_CLASS(RowGroup)
REGISTER_CLASS(ColumnGroup)
REGISTER_CLASS(GridGroup)

void LayoutGroup::Changed() const {
    Get<Rect>()->Changed();
}

void LayoutGroup::OnEnable() {
    Changed();
}
void LayoutGroup::OnDisable() {
    Changed();
}

void LayoutGroup::SetPadding(Engine::Padding value) {
    padding = value;
    Changed();
}

void LayoutGroup::SetSpacing(Vector2 value) {
    spacing = value;
    Changed();
}

void LayoutGroup::SetAlignment(LayoutAlignment value) {
    alignment = value;
    Changed();
}

template <class F>
void LayoutGroup::ForElements(float room, F&& visit) const {
    for (SceneObject* child : Host()->Children()) {
        // Inactive children and those without an enabled rect take up no room, not even spacing.
        Rect* rect = child->ActiveSelf() ? child->Get<Rect>() : nullptr;
        if (rect && rect->Enabled()) visit(rect, rect->WantedSize(WidthFor(room)));
    }
}

std::vector<LayoutGroup::Element> LayoutGroup::Elements(float room) const {
    std::vector<Element> elements;
    ForElements(room, [&](Rect* rect, Vector2 wanted) { elements.push_back({rect, wanted, {}}); });
    return elements;
}

bool LayoutGroup::IsMadeFor(Vector2 size, float room) const {
    // Any further setting that Arrange reads must be compared here or through Shape, or a change
    // to it would leave the old layout standing.
    bool same = made.size == size && made.spacing == spacing && made.shape == Shape() && made.padding == padding &&
                made.alignment == alignment;
    std::size_t index = 0;
    ForElements(room, [&](Rect* rect, Vector2 wanted) {
        // The index check guards the access when children were added; the count at the end catches
        // those removed.
        same = same && index < made.elements.size() && made.elements[index].rect == rect &&
               made.elements[index].wanted == wanted;
        index++;
    });
    return same && index == made.elements.size();
}

Vector2 LayoutGroup::PreferredSize(float width) const {
    const Vector2 edges{padding.left + padding.right, padding.top + padding.bottom};
    // The height stays 0, since no Arrange here reads it.
    const Vector2 room{std::max(0.0f, width - edges.x), 0};
    std::vector<Element> elements = Elements(room.x);
    return Arrange(elements, room) + edges;
}

void LayoutGroup::Place(Vector2 size) const {
    const Vector2 room = size - Vector2(padding.left + padding.right, padding.top + padding.bottom);
    if (IsMadeFor(size, room.x)) return;
    std::vector<Element> elements = Elements(room.x);
    const Vector2 taken = Arrange(elements, room);
    // 0, a half or 1 of what is left over, before and above.
    const Vector2 part{float(int(alignment) % 3) / 2, float(int(alignment) / 3) / 2};
    // Alignment 4 gives a half both ways: with 60 x 40 taken in a room of 100 x 100, the content
    // starts 20 to the right and 30 down, besides the padding. If more is taken than there is
    // room, it sticks out on both sides.
    const Vector2 start = Vector2(padding.left, -padding.top) + (room - taken) * part * Vector2(1, -1);
    for (const Element& element : elements) {
        element.rect->place = {element.place.min + start, element.place.size};
    }
    // Has to come after the loop, because the elements are moved away.
    made = {std::move(elements), size, spacing, Shape(), padding, alignment};
}

Vector2 RowGroup::Arrange(std::vector<Element>& elements, Vector2 /*room*/) const {
    Vector2 taken{0, 0};
    for (Element& element : elements) {
        if (&element != &elements.front()) taken.x += Spacing().x;
        element.place = {{taken.x, 0}, element.wanted};
        taken.x += element.wanted.x;
        taken.y = std::max(taken.y, element.wanted.y);
    }
    // A second pass, as the row's height is known only after the first. An element 40 high in a
    // row of 100, aligned to the middle, gets -60 * 0.5 - 40 = -70 as its lower edge.
    const float across = float(int(Alignment()) / 3) / 2;
    for (Element& element : elements) {
        element.place.min.y = -(taken.y - element.wanted.y) * across - element.wanted.y;
    }
    return taken;
}

void ColumnGroup::SetStretch(bool value) {
    stretch = value;
    Changed();
}

Vector2 ColumnGroup::Arrange(std::vector<Element>& elements, Vector2 room) const {
    // With stretch the column claims at least the whole room, so elements are aligned across that
    // width and not just the widest one's.
    Vector2 taken{stretch ? room.x : 0, 0};
    for (Element& element : elements) {
        if (&element != &elements.front()) taken.y += Spacing().y;
        // Added before the place is set, because a place starts at its lower edge.
        taken.y += element.wanted.y;
        element.place = {{0, -taken.y}, element.wanted};
        taken.x = std::max(taken.x, element.wanted.x);
    }
    const float across = float(int(Alignment()) % 3) / 2;
    for (Element& element : elements) element.place.min.x = (taken.x - element.wanted.x) * across;
    return taken;
}

void GridGroup::SetCellSize(Vector2 value) {
    cellSize = value;
    Changed();
}

void GridGroup::SetConstraintCount(int value) {
    constraintCount = value;
    Changed();
}

Vector2 GridGroup::Arrange(std::vector<Element>& elements, Vector2 room) const {
    // Without elements the clamp below would have an upper bound of 0 under its lower bound of 1.
    if (elements.empty()) return {0, 0};
    const Vector2 step = cellSize + Spacing();
    int columns = constraintCount;
    if (columns <= 0) {
        // The room gets one extra spacing, as n columns have only n - 1 gaps: cells of 100 with
        // spacing 10 in 320 give 330.01 / 110, so 3. The small addition absorbs rounding errors.
        // Without a usable width all elements go into one row.
        columns = room.x > 0 && step.x > 0 ? int((room.x + Spacing().x + 0.01f) / step.x) : int(elements.size());
    }
    columns = std::clamp(columns, 1, int(elements.size()));
    // Rounded up: 7 elements in 3 columns make 3 rows with 1 in the last, which is indented by one
    // step when centred.
    const int rows = (int(elements.size()) + columns - 1) / columns;
    const int lastRow = int(elements.size()) - (rows - 1) * columns;
    // A last row that isn't full is aligned like the whole.
    const float indent = (columns - lastRow) * step.x * float(int(Alignment()) % 3) / 2;
    for (int i = 0; i < int(elements.size()); i++) {
        const int row = i / columns;
        const float x = (i % columns) * step.x + (row == rows - 1 ? indent : 0);
        // The cell size replaces what the element wanted.
        elements[i].place = {{x, -row * step.y - cellSize.y}, cellSize};
    }
    // Each step includes a spacing, so the one after the last column and row is taken off again.
    return Vector2(columns, rows) * step - Spacing();
}

}  // namespace Engine
