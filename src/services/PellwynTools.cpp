/*
 * Helpers for placing and moving things on the screen, and for sound names. Converting between
 * layers first looks up a camera for each layer, then goes from world to screen with the one and
 * back to world with the other. The arc flight is passed on to GemvaleTools unchanged.
 */
#include "services/PellwynTools.h"

#include "core/FlyToTarget.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Layers.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

namespace PellwynTools {

namespace {

// With several matches the last one wins, and each further match logs an error. An unknown layer
// has a negative index, matches no camera and gives null.
Engine::Camera* LastCameraOf(std::string_view layer, bool onlyEnabled) {
    const int index = Engine::LayerIndex(layer);
    Engine::Camera* found = nullptr;
    for (Engine::Camera* camera : Engine::AllCameras()) {
        if (index < 0 || !camera->Sees(index) || (onlyEnabled && !camera->Enabled())) continue;
        if (found) Engine::Log::Error("There are two cameras with layer " + std::string(layer));
        found = camera;
    }
    return found;
}

}  // namespace

Engine::Vector3 ConvertPositionBetweenLayers(Engine::Vector3 position, std::string_view currentLayer,
                                             std::string_view desiredLayer, float distance) {
    // The camera looked through now must be enabled; the desired one may still be switched off.
    return ConvertPositionBetweenCameras(position, LastCameraOf(currentLayer, true), LastCameraOf(desiredLayer, false),
                                         distance);
}

Engine::Vector3 ConvertPositionBetweenCameras(Engine::Vector3 position, const Engine::Camera* current,
                                              const Engine::Camera* desired, float distance) {
    if (!desired) return Engine::Zero;
    // Without a current camera the screen point is (0, 0). Only x and y are kept, as the depth
    // comes from distance.
    const Engine::Vector3 screen = current ? current->WorldToScreen(position) : Engine::Zero;
    return desired->ScreenToWorld({screen.x, screen.y, distance});
}

Engine::Tween MoveTweenActionWithPath(Engine::SceneObject* object, Engine::Vector3 finalPosition, float duration,
                                      float curveOffset, float middlePointPosition, Engine::Action onComplete) {
    return Gemvale::Core::Utils::GemvaleTools::MoveTweenActionWithPath(object, finalPosition, duration, curveOffset,
                                                                       middlePointPosition, std::move(onComplete));
}

// Solves y = ax² + bx + c by eliminating c, then b. For (0, 0), (1, 2), (2, 0) ratio and squares
// are 1, so a = -4 / 2 = -2, b = 4, c = 0, and x = 0.5 gives 1.5. The three x values must differ,
// or a divisor is zero.
float Parabola(Engine::Vector2 p1, Engine::Vector2 p2, Engine::Vector2 p3, float x) {
    const float ratio = (p3.x - p2.x) / (p2.x - p1.x);
    const float squares = p2.x * p2.x - p1.x * p1.x;
    const float a = (p3.y - p2.y - (p2.y - p1.y) * ratio) / (p3.x * p3.x - p2.x * p2.x - squares * ratio);
    const float b = (p2.y - p1.y - squares * a) / (p2.x - p1.x);
    const float c = p1.y - a * p1.x * p1.x - b * p1.x;
    return a * x * x + b * x + c;
}

std::string GetSoundEvent(std::string_view soundPath) {
    return Engine::Files::NameOf(soundPath);
}

}  // namespace PellwynTools
