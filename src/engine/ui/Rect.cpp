/*
 * Works out the size and position of rectangles at the moment they are read. Setters store their
 * value and raise one counter that all rectangles share; Refresh compares it with the count it
 * last worked for, brings the parent up to date first, and then takes its place from an enabled
 * layout group or from its own anchors. The result goes into the object's local position.
 * AfterMove runs the other way, from a position that was set back to the stored offset.
 */
#include "engine/ui/Rect.h"

#include "engine/drawing/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutGroup.h"

namespace Engine {

REGISTER_CLASS(Rect, .Single())

namespace {
// Starts above the 0 that a new rectangle has seen, so that its first read lays it out.
std::uint64_t layoutState = 1;
}

void Rect::InvalidateAll() {
    layoutState++;
}

void Rect::OnAttach() {
    Host()->SetPlacement(this);
}

Rect::~Rect() {
    // While its object is leaving, OnDestroy lets the placement stand, so the pointer is taken
    // back here.
    if (Host() && Host()->placement == this) Host()->placement = nullptr;
}

// With its object it stays readable to the end.
void Rect::OnDestroy() {
    if (!Host()->leaving) Host()->placement = nullptr;
}

void Rect::OnReorder() {
    Changed();
}

// Climbs while the parent holds a layout group, so with a row inside a column a change in the row
// touches the column's object. Without a group it is the rectangle's own object.
void Rect::Changed() {
    InvalidateAll();
    // What shares a group with it may move too.
    const SceneObject* top = Host();
    while (top->Parent() && top->Parent()->Get<LayoutGroup>()) top = top->Parent();
    top->Touch();
}

void Rect::SetAnchorMin(Vector2 value) {
    if (anchorMin == value) return;
    anchorMin = value;
    Changed();
}

void Rect::SetAnchorMax(Vector2 value) {
    if (anchorMax == value) return;
    anchorMax = value;
    Changed();
}

void Rect::SetAnchor(Vector2 value) {
    SetAnchorMin(value);
    SetAnchorMax(value);
}

void Rect::SetPivot(Vector2 value) {
    if (pivot == value) return;
    pivot = value;
    Changed();
}

void Rect::SetOffset(Vector2 value) {
    if (offset == value) return;
    offset = value;
    Changed();
}

// Moves one corner and keeps the opposite one, which has to be read before size and offset change.
// With a maximum of 50 and a pivot of 0.5, a value of -150 gives size 200 and offset -50.
void Rect::SetOffsetMin(Vector2 value) {
    const Vector2 max = OffsetMax();
    size = max - value;
    offset = value + size * pivot;
    Changed();
}

void Rect::SetOffsetMax(Vector2 value) {
    const Vector2 min = OffsetMin();
    size = value - min;
    offset = min + size * pivot;
    Changed();
}

void Rect::SetFit(bool width, bool height) {
    fitWidth = width;
    fitHeight = height;
    Changed();
}

// Takes the full size but stores what goes beyond the distance between the anchors: 700 under a
// parent of 800, with anchors at 0 and 1, is stored as -100. The comparison is with that stored
// value.
void Rect::SetSize(Vector2 value) {
    const Rect* above = ParentRect();
    const Vector2 stretch = above ? above->Size() * (anchorMax - anchorMin) : Vector2(0, 0);
    if (size == value - stretch) return;
    size = value - stretch;
    Changed();
}

Vector2 Rect::Size() const {
    Refresh();
    return currentSize;
}

Area Rect::LocalArea() const {
    const Vector2 now = Size();
    return {-pivot * now, now};
}

std::array<Vector3, 4> Rect::WorldCorners() const {
    const Area area = LocalArea();
    const Vector2 min = area.min;
    const Vector2 max = area.Max();
    const SceneObject* host = Host();
    return {host->PointToWorld({min.x, min.y, 0}), host->PointToWorld({min.x, max.y, 0}),
            host->PointToWorld({max.x, max.y, 0}), host->PointToWorld({max.x, min.y, 0})};
}

Bounds Rect::WorldBounds() const {
    const auto corners = WorldCorners();
    Vector3 min = corners[0];
    Vector3 max = corners[0];
    for (const Vector3& corner : corners) {
        min = glm::min(min, corner);
        max = glm::max(max, corner);
    }
    return {(min + max) * 0.5f, max - min};
}

Canvas* Rect::Canvas() const {
    return GetInParents<Engine::Canvas>();
}

Rect* Rect::ParentRect() const {
    const SceneObject* parent = Host()->Parent();
    return parent ? static_cast<Rect*>(parent->placement) : nullptr;  // there is no other kind of placement
}

// In the parent's own space.
Vector2 Rect::AnchorPoint() const {
    const Rect* above = ParentRect();
    if (!above) return {0, 0};
    // Reads the parent's size as it stands, so the parent has to be refreshed before. In a parent
    // 800 wide with its pivot at 0.5, anchors at 1 give 400.
    return above->currentSize * (glm::mix(anchorMin, anchorMax, pivot) - above->pivot);
}

// A width above 0 replaces the stored one and is not fitted. Width is settled before height,
// because the height of wrapped content depends on it. A group is asked before a graphic; with
// neither, a fitted side is 0.
Vector2 Rect::WantedSize(float width) const {
    Vector2 wanted = size;
    if (width > 0) wanted.x = width;
    if (!fitWidth && !fitHeight) return wanted;
    const auto* group = Get<LayoutGroup>();
    const auto* graphic = group ? nullptr : Get<Graphic>();
    const auto content = [&](float room) {
        return group ? group->PreferredSize(room) : graphic ? graphic->PreferredSize(room) : Vector2(0, 0);
    };
    if (fitWidth && width <= 0) wanted.x = content(0).x;
    if (fitHeight) wanted.y = content(wanted.x).y;
    return wanted;
}

void Rect::Refresh() const {
    static Vector2 screen{0, 0};
    // A change of the screen's size is noticed here, by whichever rectangle is read first, and
    // makes all the others out of date too.
    if (screen != Screen::Size()) {
        screen = Screen::Size();
        InvalidateAll();
    }
    // Below something that is switched off, nobody tells of changes.
    if (seen == layoutState && Host()->ActiveInHierarchy()) return;
    // Set before the work, so that a read that comes back to this active rectangle meanwhile
    // returns at the check above and does not go round in circles.
    seen = layoutState;
    const Rect* above = ParentRect();
    if (above) {
        above->Refresh();
    } else if (const auto* canvas = Get<Engine::Canvas>(); canvas && canvas->IsRoot()) {
        // A root canvas sets this rectangle itself; the anchors and the fit have no say.
        canvas->Fit();
        return;
    }

    // With either this rectangle or the group switched off, the anchors count again.
    const auto* group = above && Enabled() ? above->Get<LayoutGroup>() : nullptr;
    isPlaced = group && group->Enabled();
    if (isPlaced) group->Place(above->currentSize);
    Vector2 position;
    if (isPlaced) {
        // The parent's upper left corner, seen from its pivot: for 400 by 300 with a pivot of 0.5
        // it is (-200, 150).
        const Vector2 corner = above->currentSize * (Vector2(0, 1) - above->pivot);
        currentSize = place.size;
        position = corner + place.min + place.size * pivot;
    } else {
        const Vector2 stretch = above ? above->currentSize * (anchorMax - anchorMin) : Vector2(0, 0);
        currentSize = size + stretch;
        if (fitWidth || fitHeight) {
            // Where the width is not fitted, the height is measured for the stretched width in
            // use, and not for the stored one.
            const Vector2 wanted = WantedSize(fitWidth ? 0 : currentSize.x);
            if (fitWidth) currentSize.x = wanted.x;
            if (fitHeight) currentSize.y = wanted.y;
        }
        position = AnchorPoint() + offset;
    }
    MoveTo({position.x, position.y, Host()->localPosition.z});
}

// Goes from parents to children and leaves out whole branches that are switched off.
void Rect::RefreshTree(const SceneObject* object) {
    if (!object->ActiveSelf()) return;
    if (object->placement) object->placement->BeforeRead();
    for (const SceneObject* child : object->Children()) RefreshTree(child);
}

void Rect::MoveTo(Vector3 position) const {
    if (Host()->localPosition == position) return;
    Host()->localPosition = position;
    Host()->Touch();
}

// Changes the size in use and leaves the stored one alone; the raised counter makes the rectangles
// below follow.
void Rect::Resize(Vector2 value) const {
    currentSize = value;
    InvalidateAll();
    Host()->Touch();
}

// Somebody has set the position: the offset from the anchor follows.
void Rect::AfterMove() {
    const Vector2 position = Vector2(Host()->localPosition);
    const Rect* above = ParentRect();
    if (above) above->Refresh();
    if (isPlaced) {
        // Solves the sum in Refresh for the place, as the other branch does for the offset.
        // Otherwise the next Refresh would put the object back where it was.
        place.min = position - above->currentSize * (Vector2(0, 1) - above->pivot) - place.size * pivot;
    } else {
        offset = position - AnchorPoint();
    }
    InvalidateAll();
}

}  // namespace Engine
