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

// Tells the camera on its object what is near and what is far, also when that is changed while the game runs.
class CameraTransparencyConfig : public Engine::Component {
public:
    Engine::TransparencySortMode sortMode = Engine::TransparencySortMode::Default;
    Engine::Vector3 sortAxis{0, 0, 1};

    void Refresh();

    void OnStart() override { Refresh(); }
    void OnUpdate() override;

private:
    Engine::TransparencySortMode cachedTransparencySortMode = Engine::TransparencySortMode::Default;
    Engine::Vector3 cachedSortAxis{0, 0, 1};

    BOOST_DESCRIBE_CLASS(CameraTransparencyConfig, (Engine::Component), (sortMode, sortAxis), (), ())
};
