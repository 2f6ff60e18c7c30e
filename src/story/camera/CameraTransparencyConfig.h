#pragma once

#include "engine/drawing/Camera.h"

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
