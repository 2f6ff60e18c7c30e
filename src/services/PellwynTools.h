#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Scene.h"
#include "engine/tween/Tween.h"

namespace Engine {
class Camera;
}

namespace PellwynTools {

// Where something seen through one layer's camera has to stand to be seen at the same point of the screen through
// another's, so far before it.
Engine::Vector3 ConvertPositionBetweenLayers(Engine::Vector3 position, std::string_view currentLayer,
                                             std::string_view desiredLayer, float distance);
Engine::Vector3 ConvertPositionBetweenCameras(Engine::Vector3 position, const Engine::Camera* current,
                                              const Engine::Camera* desired, float distance);

// Flies in an arc: the path bends by the offset at this fraction of the way.
Engine::Tween MoveTweenActionWithPath(Engine::SceneObject* object, Engine::Vector3 finalPosition, float duration,
                                      float curveOffset, float middlePointPosition, Engine::Action onComplete = {});

// The height at x of the parabola through three points.
float Parabola(Engine::Vector2 a, Engine::Vector2 b, Engine::Vector2 c, float x);

// The event at the end of a sound's path: "Game/Tiles/Honey/TileHoneyPop1" is "TileHoneyPop1".
std::string GetSoundEvent(std::string_view soundPath);

// In all loaded scenes, inactive ones too.
template <class T>
std::vector<T*> FindObjectsOfTypeInScene() {
    std::vector<T*> found;
    for (const Engine::Scene* scene : Engine::Scenes()) {
        for (const Engine::SceneObject* root : scene->Roots()) {
            for (T* one : root->GetAllInChildren<T>(true)) found.push_back(one);
        }
    }
    return found;
}

}  // namespace PellwynTools
