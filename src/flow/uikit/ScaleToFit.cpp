#include "flow/uikit/ScaleToFit.h"

#include <algorithm>

#include "engine/ui/Rect.h"

REGISTER_CLASS(ScaleToFit, .Requires<Engine::Rect>())

void ScaleToFit::Fit() {
    const auto* room = Host()->Parent() ? Host()->Parent()->Get<Engine::Rect>() : nullptr;
    if (!room) return;
    const Engine::Vector2 ratio = room->Size() / Get<Engine::Rect>()->Size();
    const float scale = covers ? std::max(ratio.x, ratio.y) : std::min(ratio.x, ratio.y);
    if (scale != Host()->LocalScale().x) Host()->SetLocalScale(scale);
}
