/*
 * Starts the game's services in two independent steps. One loads the tuning values and then sets
 * up sound, if there is a sound manager. The other runs the benchmark and creates the client
 * objects, whose OnCreate writes a line to the log.
 */
#include "services/SystemInitializer.h"

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "services/device/AndroidBenchmark.h"
#include "services/outside/IntegrationsLog.h"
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
    // While the kept object lives, a further call neither measures again nor adds a second social
    // network client. The crash reporter stands outside this check and is made on each call.
    if (!integrations) {
        integrations = Engine::NewObject("IntegrationsTemplate");
        Engine::KeepAcrossScenes(integrations);
        AndroidBenchmark::RunBenchmark(true);
        Engine::NewObject("SocialNetwork", integrations)->AddComponent<SocialNetworkClient>();
    }
    Engine::NewObject("CrashReporter")->AddComponent<CrashReporterClient>();
}

void SocialNetworkClient::OnCreate() {
    WriteToIntegrationsLog("social network: started");
}
void CrashReporterClient::OnCreate() {
    WriteToIntegrationsLog("crash reporter: started");
}
