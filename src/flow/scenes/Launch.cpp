#include "flow/scenes/Launch.h"

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "flow/scenes/level/GameFSMStateWin.h"
#include "services/bundles/RequiredAssetBundlesChecker.h"

REGISTER_CLASS(Launch)

void Launch::OnStart() {
    Engine::StartRoutine(this, Begin());
}

Engine::Routine Launch::Begin() {
    co_await Engine::Seconds(1);
    RequiredAssetBundleChecker->Check([] {
        GameFSMStateWin::PayForLastRun();
        Engine::LoadScene(std::exchange(nextScene, "Home"));
    });
}
