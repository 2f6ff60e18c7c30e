#include "services/SystemInitializer.h"

#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Register.h"
#include "engine/Scene.h"
#include "services/device/AndroidBenchmark.h"
#include "services/sound/SoundManager.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(SocialNetworkClient)
REGISTER_CLASS(CrashReporterClient)

void SystemInitializer::OnRuntimeMethodLoad() {
    Engine::Log::Info("[SystemInitializer] System initialization");
    TweaksSystem::Load();
    if (SoundManager* sound = SoundManager::Instance()) sound->Init();
}

void TemplateInitializer::OnRuntimeLoad() {
    static Engine::Ref<Engine::SceneObject> integrations;
    if (!integrations) {
        integrations = Engine::NewObject("IntegrationsTemplate");
        Engine::KeepAcrossScenes(integrations);
        AndroidBenchmark::RunBenchmark(true);
        Engine::NewObject("SocialNetwork", integrations)->AddComponent<SocialNetworkClient>();
    }
    Engine::NewObject("CrashReporter")->AddComponent<CrashReporterClient>();
}

namespace {

void Note(const char* what) {
    Engine::Files::Append(Engine::Files::Join(Engine::Files::PersistentFolder(), "integrations.log"),
                          Engine::Clock::ToText(Engine::Clock::Utc()) + " " + what + "\n");
}

}  // namespace

void SocialNetworkClient::OnCreate() { Note("social network: started"); }
void CrashReporterClient::OnCreate() { Note("crash reporter: started"); }
