/*
 * Carries a point from one camera's view into another's through its flat position; its own depth
 * is dropped for depthSetting.
 */
#include "story/camera/CameraUtils.h"

namespace CameraUtils {

Engine::Vector3 ConvertPositionByScreenReference(Engine::Vector3 inputPosition, const Engine::Camera* inputCamera,
                                                 const Engine::Camera* outputCamera, float depthSetting) {
    return outputCamera->ScreenToWorld({Engine::Vector2(inputCamera->WorldToScreen(inputPosition)), depthSetting});
}

// With pictures 800 and 400 pixels wide, pixel 200 becomes pixel 100 here, but stays 200 by screen
// reference.
Engine::Vector3 ConvertPositionByViewportReference(Engine::Vector3 inputPosition, const Engine::Camera* inputCamera,
                                                   const Engine::Camera* outputCamera, float depthSetting) {
    return outputCamera->ViewportToWorld({Engine::Vector2(inputCamera->WorldToViewport(inputPosition)), depthSetting});
}

}  // namespace CameraUtils
