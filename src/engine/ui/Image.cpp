/*
 * Draws a sprite, or a plain surface without one, as a whole picture, a bar or a dial. DrawInto
 * first fits the picture into the rectangle, then hands a partly filled dial to DrawDial or cuts a
 * bar's area and sprite part down together. IsHit uses the same fitted area, so that opacity is
 * read where the picture is drawn.
 */
#include "engine/ui/Image.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Rect.h"

namespace Engine {

REGISTER_ENUM(FillKind)
REGISTER_CLASS(Image)

namespace {

// The pieces of a dial that is filled clockwise from the top, each of them convex.
void DrawDial(DrawList& list, const Sprite* sprite, const glm::mat4& world, const Area& area, float amount,
              bool reversed, Colour colour) {
    // Points on the unit square's edge, by eighths of a turn from the top.
    const auto onEdge = [](float turn) {
        const float angle = turn * 2 * glm::pi<float>();
        const Vector2 way{std::sin(angle), std::cos(angle)};
        // Dividing by the larger component pushes the point from the circle out to the square: an
        // eighth of a turn, (0.71, 0.71), becomes (1, 1).
        return way / std::max(std::abs(way.x), std::abs(way.y));
    };
    for (int quarter = 0; quarter < 4; quarter++) {
        const float from = quarter * 0.25f;
        // An amount of 0.6 gives pieces up to 0.25, 0.5 and 0.6; the fourth would start at 0.75
        // and ends the loop.
        const float to = std::min(from + 0.25f, amount);
        if (to <= from) break;
        std::array<DrawList::Point, 4> points;
        std::size_t count = 0;
        const auto add = [&](Vector2 corner) {
            // Mirrored before the sprite part is worked out, so the filling runs the other way but
            // the picture itself isn't flipped.
            if (reversed) corner.x = -corner.x;
            const Vector2 part = (corner + Vector2(1, 1)) * 0.5f;
            points[count++] = {area.min + part * area.size, part};
        };
        add({0, 0});
        add(onEdge(from));
        // The square's corner lies halfway through each quarter; without this point the piece
        // would cut straight across it.
        if (to > from + 0.125f) add(onEdge(from + 0.125f));
        add(onEdge(to));
        list.AddPolygon(sprite, world, std::span(points).first(count), colour);
    }
}

}  // namespace

void Image::SetSprite(Engine::Sprite* value) {
    if (sprite == value) return;
    sprite = value;
    // The preferred size comes from the sprite, so layouts may have to change with it.
    Engine::Rect::InvalidateAll();
}

void Image::SetNativeSize() {
    if (sprite) Rect()->SetSize(PreferredSize(0));
}

Vector2 Image::PreferredSize(float /*width*/) const {
    if (!sprite) return {0, 0};
    return Canvas() ? sprite->Size() : sprite->WorldSize();
}

Area Image::PictureArea(Area area) const {
    if (!keepAspect || !sprite || sprite->Size().x <= 0 || sprite->Size().y <= 0) return area;
    // A sprite of 50 x 50 in an area of 200 x 100 gives 4 and 2; the smaller makes it 100 x 100,
    // centred.
    const Vector2 part = area.size / sprite->Size();
    const Vector2 size = sprite->Size() * std::min(part.x, part.y);
    return {area.Centre() - size * 0.5f, size};
}

bool Image::IsHit(Vector2 local) const {
    const Area whole = Rect()->LocalArea();
    if (!whole.Contains(local)) return false;
    // With the threshold off, the empty margins beside a fitted picture count as hits too.
    if (opacityThreshold <= 0 || !sprite) return true;
    const Area area = PictureArea(whole);
    return area.Contains(local) && sprite->AlphaAt((local - area.min) / area.size) >= opacityThreshold;
}

void Image::DrawInto(DrawList& list, const Area& whole, Engine::Colour shown) {
    const glm::mat4& world = Host()->WorldMatrix();
    Area area = PictureArea(whole);
    // Clamped here as well, because clips write the member without going through the setter.
    const float amount = fill == FillKind::None ? 1 : std::clamp(fillAmount, 0.0f, 1.0f);
    if (amount <= 0) return;
    // A full dial is drawn below like any other picture, with its borders if it has them.
    if (fill == FillKind::Radial && amount < 1) {
        DrawDial(list, sprite, world, area, amount, fillReversed, shown);
        return;
    }

    const bool bordered = sprite && sprite->HasBorder() && !keepAspect;
    const float pixel = Canvas() ? 1 : 1 / Engine::Sprite::PixelsPerUnit;
    Area part{{0, 0}, {1, 1}};
    if (amount < 1) {
        const int axis = fill == FillKind::Horizontal ? 0 : 1;
        const float length = area.size[axis];
        float filled = length * amount;
        if (bordered) {
            // A bar keeps its round ends, however short it gets.
            const auto& border = sprite->Border();
            const float ends = (axis == 0 ? border.left + border.right : border.bottom + border.top) * pixel;
            // With a length of 100, ends of 40 and an amount of 0.1, 40 stays filled; the inner
            // minimum keeps ends longer than the bar from overshooting it.
            filled = std::max(filled, std::min(ends, length));
        }
        area.size[axis] = filled;
        part.size[axis] = filled / length;
        if (fillReversed) {
            // A length of 100 filled to 0.25 starts at 75 here, and at 0.75 of the sprite.
            area.min[axis] += length - filled;
            part.min[axis] = 1 - part.size[axis];
        }
    }
    if (bordered) {
        list.AddBordered(*sprite, world, area, shown, pixel);
    } else {
        list.AddPicture(sprite, world, area, shown, part);
    }
}

}  // namespace Engine
