#pragma once

#include "engine/drawing/Camera.h"

// The point that one camera shows, at this depth, where another shows the given one.
namespace CameraUtils {

Engine::Vector3 ConvertPositionByScreenReference(Engine::Vector3 inputPosition, const Engine::Camera* inputCamera,
                                                 const Engine::Camera* outputCamera, float depthSetting);
// At the same fraction of its own rectangle.
Engine::Vector3 ConvertPositionByViewportReference(Engine::Vector3 inputPosition, const Engine::Camera* inputCamera,
                                                   const Engine::Camera* outputCamera, float depthSetting);

}  // namespace CameraUtils
