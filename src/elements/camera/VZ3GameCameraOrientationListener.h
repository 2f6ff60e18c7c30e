#pragma once

#include "elements/camera/CameraSize.h"

namespace Gemvale::Core::Utils {

// Gives the cameras what suits the screen as it is held. Stands beside CameraSize.
class VZ3GameCameraOrientationListener : public Engine::Component {
public:
    Engine::Ref<VZ3BackgroundCamera> BGCamera;
    Engine::Ref<BoardCameraController> CurrentController;
    Engine::Ref<CameraSize> CurrentCamera;
    VZ3GameCameraConfig LandscapeConfig;
    VZ3GameCameraConfig PortraitConfig;
    bool EnableAutorotation = true;
    VZ3ScreenOrientation ForcedOrientation = VZ3ScreenOrientation::Landscape;

    void OnStart() override;
    void OnDestroy() override;

    virtual void HandLeOnOrientationChanged(VZ3ScreenOrientation newOrientation);

protected:
    void HandleOnBoardFinishedSetup(Match3BoardRenderer* renderer);
    void Apply(VZ3ScreenOrientation orientation);

private:
    BOOST_DESCRIBE_CLASS(VZ3GameCameraOrientationListener, (Engine::Component),
                         (BGCamera, LandscapeConfig, PortraitConfig, EnableAutorotation, ForcedOrientation), (), ())
};

}  // namespace Gemvale::Core::Utils
