#include "elements/camera/VZ3BackgroundCamera.h"

#include "board/grid/Match3BoardRenderer.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Routine.h"
#include "engine/objects/Scene.h"

namespace Gemvale::Core::Utils {

REGISTER_CLASS(VZ3BackgroundCamera)

void VZ3BackgroundCamera::OnCreate() {
    Match3BoardRenderer::OnBoardFinishedSetup.Add(this, &VZ3BackgroundCamera::HandleOnBoardFinishedSetup);
}

void VZ3BackgroundCamera::OnDestroy() {
    Match3BoardRenderer::OnBoardFinishedSetup.Remove(this, &VZ3BackgroundCamera::HandleOnBoardFinishedSetup);
}

void VZ3BackgroundCamera::OnEnable() {
    cameraCached = Get<Engine::Camera>();
    if (cameraCached) {
        cameraCached->SetClearScreen(true);
        cameraCached->SetBackground({0, 0, 0, 1});
        if (Engine::RenderTexture* picture = cameraCached->TargetTexture()) picture->Discard();
    }
    ActivateRender();
}

void VZ3BackgroundCamera::OnUpdate() {
    if (!copyCamera || !gameCamera || !cameraCached) return;
    Host()->SetPosition(gameCamera->Host()->Position());
    cameraCached->SetOrthographicSize(gameCamera->OrthographicSize());
}

void VZ3BackgroundCamera::HandleOnBoardFinishedSetup(Match3BoardRenderer* /*renderer*/) {
    initialBorders.clear();
    for (Engine::SceneObject* border : Engine::FindAllByTag("border")) initialBorders.push_back(border);
    ActivateRender();
}

void VZ3BackgroundCamera::ActivateRender() {
    ActiveBorders(true);
    copyCamera = true;
    Engine::After(this, renderTime, [this] { DisableRender(); });
}

void VZ3BackgroundCamera::DisableRender() {
    ActiveBorders(false);
    copyCamera = false;
    Host()->SetActive(false);
    OnFinishRender();
}

void VZ3BackgroundCamera::ActiveBorders(bool enable) {
    for (const auto& border : initialBorders) {
        if (border) border->SetActive(enable);
    }
}

}  // namespace Gemvale::Core::Utils
