#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "engine/objects/Event.h"
#include "engine/objects/Scene.h"
#include "engine/system/Format.h"

namespace Engine {
class Camera;
class Rect;
}  // namespace Engine

namespace Utils {

bool IsApproximately(float a, float b, float tolerance);
// None, and an error, when every child has children.
Engine::SceneObject* GetFirstNonPopulatedChild(const Engine::SceneObject* object);

// What something covers of a camera's view, in fractions of it.
Engine::Area GetRectInViewportFromBounds(const Engine::Bounds& bounds, const Engine::Camera* camera);
Engine::Area GetRectInViewportFromRectTransform(const Engine::Rect* rectangle, const Engine::Camera* camera);
std::optional<Engine::Area> GetRectFromTransform(const Engine::SceneObject* object, const Engine::Camera* camera);
Engine::Area GetRectFrom2Points(Engine::Vector2 bottomLeft, Engine::Vector2 topRight);
Engine::Vector2 ClampInsideRect(Engine::Vector2 point, const Engine::Area& area);

// So many different numbers below the maximum, in random order. Throws when there are not enough.
std::vector<int> GenerateRandom(int count, int min = 0, int max = std::numeric_limits<int>::max());

inline bool IsNull(const Engine::Ref<Engine::Object>& object) {
    return !object;
}

// Whether this method of this target is subscribed.
template <class T, class Method, class... Args>
bool EventContainsMethod(const Engine::Event<Args...>& event, Method method, T* target) {
    Engine::Event<Args...> without = event;
    without.Remove(target, method);
    return without.Handlers().size() < event.Handlers().size();
}

template <class Map>
std::string ToDebugString(const Map& map) {
    std::string text = "{";
    for (const auto& [key, value] : map) text += (text.size() > 1 ? "," : "") + Engine::Format("{0}={1}", key, value);
    return text + "}";
}

}  // namespace Utils
