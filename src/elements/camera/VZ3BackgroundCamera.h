#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Utils {

// Draws what lies behind the tiles, the board's outline above all, into a picture once, and then switches itself off.
class VZ3BackgroundCamera : public Engine::Component {
public:
    static inline Engine::Event<> OnFinishRender;

    Engine::Ref<Engine::Camera> gameCamera;
    float renderTime = 1.5f;

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDestroy() override;

    void ActivateRender();
    void DisableRender();

protected:
    void HandleOnBoardFinishedSetup(Match3BoardRenderer* renderer);
    void ActiveBorders(bool enable);

    Engine::Ref<Engine::Camera> cameraCached;
    bool copyCamera = true;
    std::vector<Engine::Ref<Engine::SceneObject>> initialBorders;

private:
    BOOST_DESCRIBE_CLASS(VZ3BackgroundCamera, (Engine::Component), (gameCamera, renderTime), (), ())
};

}  // namespace Gemvale::Core::Utils
