#include "engine/drawing/WorldText.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/register/Register.h"

REGISTER_CLASS(Engine::WorldText)

namespace Engine {

const TextLayout& WorldText::Layout() const {
    TextStyle style;
    style.font = font;
    style.size = size;
    style.wrapWidth = wrapWidth;
    style.alignment = alignment;
    const TextStyle& last = layout.Style();
    if (!last.font || laidOut != text || last.size != size || last.wrapWidth != wrapWidth ||
        last.alignment != alignment || (font && last.font != font)) {
        layout = TextLayout(text, style);
        laidOut = text;
    }
    return layout;
}

Bounds WorldText::WorldBounds() const {
    const Vector2 extent = Layout().Size();
    const float left = alignment == TextAlignment::Left    ? 0
                       : alignment == TextAlignment::Right ? -extent.x
                                                           : -extent.x / 2;
    return BoundsOf(Host()->WorldMatrix(), {{left, -extent.y / 2}, extent});
}

void WorldText::Draw(DrawList& list) {
    if (text.empty()) return;
    const TextLayout& shown = Layout();
    list.Begin(Place(list.View()));
    const glm::mat4 world = glm::translate(Host()->WorldMatrix(), Vector3(0, shown.Size().y / 2, 0));
    if (shadow.a > 0) {
        const Vector3 offset(0, -size * 0.07f, 0);
        list.AddText(shown, glm::translate(world, offset), shadow.WithAlpha(shadow.a * colour.a), -1, false);
    }
    list.AddText(shown, world, colour);
}

}  // namespace Engine
