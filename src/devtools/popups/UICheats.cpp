/*
 * Puts the cheats buttons into the map and the title in debug builds and opens the popup when one
 * is clicked. A startup hook listens for loaded scenes and adds a button where the scene's state
 * machine has none yet. Each button then listens for its own id among all clicks.
 */
#include "devtools/popups/UICheats.h"

#include "devtools/popups/CheatsFingerDisabler.h"
#include "devtools/popups/UICheatsPopup.h"
#include "engine/Game.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scene.h"
#include "engine/system/Device.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "flow/scenes/HomeFSM.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(UICheats)
REGISTER_CLASS(UICheatsHome)

namespace {

void OpenPopupBy(Engine::Component* owner, std::string buttonId) {
    UIButtonClick::onAnyButtonClick.Add(owner, [buttonId](const std::string& id, UIButtonClick*) {
        if (id == buttonId) UICheatsPopup::Show();
    });
}

void AddButtonToScene(const std::string&) {
    // The test for a present button lets this run on every load without adding a second one.
    if (MapFSM* map = MapFSM::Instance(); map && !map->stateIdle.cheatsButton) {
        Engine::SceneObject* cheats = Engine::Instantiate(Engine::LoadTemplate("Cheats/MapCheats"));
        cheats->Get<Engine::Canvas>()->SetCamera(map->uiCamera);
        map->stateIdle.cheatsButton = cheats->Get<UICheats>();
    }
    if (HomeFSM* home = HomeFSM::Instance(); home && !home->stateIdle.cheatsUI) {
        const Engine::SceneObject* cheats = Engine::Instantiate(Engine::LoadTemplate("Cheats/HomeCheats"));
        home->stateIdle.cheatsUI = cheats->GetInChildren<UICheatsHome>()->Host();
    }
}

const Engine::Game::Startup connect([] {
    if (!Engine::IsDebugBuild()) return;
    Engine::SceneObject* owner = Engine::NewObject("CheatsButtons");
    Engine::KeepAcrossScenes(owner);
    Engine::OnSceneLoaded.Add(owner, &AddButtonToScene);
    // A scene that is already loaded is not announced again, so it is handled here by hand.
    AddButtonToScene({});
});

}  // namespace

void UICheats::OnCreate() {
    HideCheats();
    if (!Engine::IsDebugBuild()) Engine::Destroy(btnCheats);
}

void UICheats::OnStart() {
    OpenPopupBy(this, "OpenCheats");
    CheatsFingerDisabler::OnEnableCheats.Add(this, &UICheats::ShowButton);
}

void UICheats::ShowButton(bool show) {
    // OnCreate destroys the button outside debug builds, hence the check.
    if (btnCheats) btnCheats->SetActive(show);
}

void UICheatsHome::OnCreate() {
    Host()->SetLocalScale(0);
    if (!Engine::IsDebugBuild()) Engine::Destroy(btnCheats);
}

void UICheatsHome::OnStart() {
    // Grows from the zero scale set in OnCreate and reaches full size 1.5 seconds after the start:
    // 1.2 of delay and 0.3 of growth.
    Engine::ScaleTo(Host(), 1.4f, 0.3f).SetDelay(1.2f);
    OpenPopupBy(this, "OpenHomeCheats");
}
