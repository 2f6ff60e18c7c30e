/*
 * Small helpers for comparing floats, finding a free child, measuring what an object covers of a
 * camera's view, and drawing distinct random numbers. The view helpers share one path:
 * GetRectFromTransform picks the measure that suits the object, and the corners it projects end in
 * GetRectFrom2Points as a minimum and a size.
 */
#include "services/Utils.h"

#include <cmath>
#include <set>
#include <stdexcept>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "engine/ui/Rect.h"

namespace Utils {

bool IsApproximately(float a, float b, float tolerance) {
    // The comparison is strict: with a tolerance of 0 even equal values fail.
    return std::abs(a - b) < tolerance;
}

Engine::SceneObject* GetFirstNonPopulatedChild(const Engine::SceneObject* object) {
    for (Engine::SceneObject* child : object->Children()) {
        if (child->ChildCount() == 0) return child;
    }
    Engine::Log::Error("There are no empty child positions left");
    return nullptr;
}

Engine::Area GetRectInViewportFromBounds(const Engine::Bounds& bounds, const Engine::Camera* camera) {
    // Starting from the opposite extremes lets the first corner replace both.
    Engine::Vector2 min(std::numeric_limits<float>::max()), max(std::numeric_limits<float>::lowest());
    for (int corner = 0; corner < 8; corner++) {
        // The three bits of the number choose the side on each axis: corner 5 is binary 101, so
        // +x, -y, +z. Half the size each way from the centre reaches the corner.
        const Engine::Vector3 side(corner & 1 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 4 ? 0.5f : -0.5f);
        const Engine::Vector2 point(camera->WorldToViewport(bounds.centre + bounds.size * side));
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    return GetRectFrom2Points(min, max);
}

Engine::Area GetRectInViewportFromRectTransform(const Engine::Rect* rectangle, const Engine::Camera* camera) {
    const auto corners = rectangle->WorldCorners();
    return GetRectFrom2Points(Engine::Vector2(camera->WorldToViewport(corners[0])),
                              Engine::Vector2(camera->WorldToViewport(corners[2])));
}

std::optional<Engine::Area> GetRectFromTransform(const Engine::SceneObject* object, const Engine::Camera* camera) {
    // An object that has both a renderer and a rectangle is measured by its renderer.
    if (const auto* renderer = object->Get<Engine::Renderer>()) {
        return GetRectInViewportFromBounds(renderer->WorldBounds(), camera);
    }
    if (const auto* rectangle = object->Get<Engine::Rect>()) {
        return GetRectInViewportFromRectTransform(rectangle, camera);
    }
    return {};
}

Engine::Area GetRectFrom2Points(Engine::Vector2 bottomLeft, Engine::Vector2 topRight) {
    return {bottomLeft, topRight - bottomLeft};
}

Engine::Vector2 ClampInsideRect(Engine::Vector2 point, const Engine::Area& area) {
    return glm::clamp(point, area.min, area.Max());
}

std::vector<int> GenerateRandom(int count, int min, int max) {
    // In 64 bits, since the distance from a negative minimum to a large maximum can overflow an
    // int.
    const std::int64_t range = std::int64_t(max) - min;
    // A count equal to the range is allowed and gives every number once.
    if (count < 0 || range <= 0 || count > range) {
        throw std::out_of_range(
            Engine::Format("Range {0} to {1} ({2} values), or count {3} is illegal", min, max, range, count));
    }
    // Each step offers one number more; one that was drawn before makes way for the new one.
    std::set<int> drawn;
    // For 3 numbers from 0 to 4, top runs through 2, 3 and 4. If the first two draws are both 1,
    // the second one puts in 3 instead, which no earlier step could have drawn.
    for (int top = max - count; top < max; top++) {
        if (!drawn.insert(Engine::Random::Int(min, top + 1)).second) drawn.insert(top);
    }
    std::vector<int> numbers(drawn.begin(), drawn.end());
    // The set hands the numbers over sorted, so they are mixed here.
    for (int i = int(numbers.size()) - 1; i > 0; i--) std::swap(numbers[i], numbers[Engine::Random::Int(0, i + 1)]);
    return numbers;
}

}  // namespace Utils
