#include "flow/dialogs/HighlightShade.h"

#include <algorithm>

#include "engine/register/Register.h"
#include "engine/ui/Rect.h"
#include "flow/dialogs/DialogManagerSelector.h"

REGISTER_CLASS(HighlightShade)

namespace {

bool IsIn(const std::vector<Engine::Area>& areas, Engine::Vector2 point) {
    return std::ranges::any_of(areas, [point](const Engine::Area& area) { return area.Contains(point); });
}

template <class F>
void ForFramesIn(const Engine::SceneObject* object, F&& visit) {
    if (const auto* frame = object->Get<DialogManagerSelector>()) visit(*frame);
    for (const Engine::SceneObject* child : object->Children()) {
        if (child->ActiveSelf()) ForFramesIn(child, visit);
    }
}

}  // namespace

const std::vector<Engine::Area>& HighlightShade::Holes() const {
    holes.clear();
    ForFramesIn(Host()->Parent(), [this](const DialogManagerSelector& frame) {
        if (!frame.Target()) return;
        const auto corners = frame.SelectableZone()->WorldCorners();
        const Engine::Vector2 min(Host()->PointToLocal(corners[0]));
        const Engine::Vector2 max(Host()->PointToLocal(corners[2]));
        holes.push_back({min, max - min});
    });
    return holes;
}

bool HighlightShade::IsHit(Engine::Vector2 local) const {
    return Graphic::IsHit(local) && !IsIn(Holes(), local);
}

// In rows between the edges of all holes, each row in pieces from hole to hole.
void HighlightShade::DrawInto(Engine::DrawList& list, const Engine::Area& area, Engine::Colour shown) {
    xs.assign({area.min.x, area.Max().x});
    ys.assign({area.min.y, area.Max().y});
    for (const Engine::Area& hole : Holes()) {
        for (const Engine::Vector2 corner : {hole.min, hole.Max()}) {
            xs.push_back(std::clamp(corner.x, area.min.x, area.Max().x));
            ys.push_back(std::clamp(corner.y, area.min.y, area.Max().y));
        }
    }
    std::ranges::sort(xs);
    std::ranges::sort(ys);
    const glm::mat4& world = Host()->WorldMatrix();
    for (std::size_t row = 1; row < ys.size(); row++) {
        const float height = ys[row] - ys[row - 1];
        if (height <= 0) continue;
        float begin = xs.front();
        const auto close = [&](float end) {
            if (end > begin) list.AddPicture(nullptr, world, {{begin, ys[row - 1]}, {end - begin, height}}, shown);
        };
        for (std::size_t column = 1; column < xs.size(); column++) {
            const Engine::Vector2 middle{(xs[column - 1] + xs[column]) / 2, ys[row - 1] + height / 2};
            if (xs[column] <= xs[column - 1] || !IsIn(holes, middle)) continue;
            close(xs[column - 1]);
            begin = xs[column];
        }
        close(xs.back());
    }
}
