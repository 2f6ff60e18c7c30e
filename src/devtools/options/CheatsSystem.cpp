#include "devtools/options/CheatsSystem.h"

#include "devtools/options/DebugPanelOptions.h"
#include "devtools/options/SceneCheatsContainers.h"
#include "devtools/overlay/GameCheatsController.h"
#include "engine/Game.h"
#include "engine/debug/OptionPanel.h"
#include "engine/objects/Scene.h"
#include "engine/system/Device.h"
#include "flow/scenes/level/GameFSMStateRunning.h"

REGISTER_CLASS(CheatsSystem)

namespace {

const Engine::Game::Startup startup([] {
    if (!Engine::IsDebugBuild()) return;
    Engine::OptionPanel::Start();
    Engine::SceneObject* object = Engine::NewObject("CheatsSystem");
    Engine::KeepAcrossScenes(object);
    object->AddComponent<CheatsSystem>();
});

}  // namespace

void CheatsSystem::OnCreate() {
    Engine::IsDebugBuild() ? Init() : Engine::DestroyNow(this);
}

void CheatsSystem::Init() {
    const auto enter = [this](const std::string& scene) { SetCurrentContainer(ContainerForScene(scene)); };
    Engine::OnSceneLoaded.Add(this, enter);
    if (const Engine::Scene* scene = Engine::ActiveScene()) enter(scene->Name());
    GameFSMStateRunning::OnCheatsWanted.Add(this, [] { GameCheatsController::Show(); });
}

std::shared_ptr<AbstractCheatsContainer> CheatsSystem::ContainerForScene(const std::string& sceneName) {
    if (sceneName == "Home") return std::make_shared<HomeCheatsContainer>();
    if (sceneName.starts_with("Game")) return std::make_shared<GameCheatsContainer>();
    if (sceneName == "Map") return std::make_shared<MapCheatsContainer>();
    return nullptr;
}

void CheatsSystem::SetCurrentContainer(std::shared_ptr<AbstractCheatsContainer> value) {
    if (value == currentContiner) return;
    if (currentContiner) Engine::OptionPanel::Remove(currentContiner.get());
    currentContiner = std::move(value);
    if (currentContiner) Engine::OptionPanel::Add(currentContiner);
}

void CheatsSystem::OnUpdate() {
    if (currentContiner) currentContiner->Update();
    DebugPanelOptions* options = DebugPanelOptions::Current();
    options->OnPropertyChanged("Lives");
    options->OnPropertyChanged("Coins");
}
