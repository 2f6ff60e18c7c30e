#include "story/nodes/EnvironmentNode.h"

#include "characters/NightEvents.h"
#include "engine/objects/Scene.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(EnvironmentNode)
REGISTER_CLASS(EnvironmentNode::EnvironmentConfig, .As("EnvironmentNode+EnvironmentConfig"))
REGISTER_ENUM(EnvironmentNode::EnvironmentType, .As("EnvironmentNode+EnvironmentType"))

namespace {

NightEvents* Hours() {
    const Engine::SceneObject* environment = Engine::FindByTag("MapEnvironment");
    return environment ? environment->GetInChildren<NightEvents>(true) : nullptr;
}

}  // namespace

void EnvironmentNode::PlayImp(Engine::Action onComplete) {
    NightEvents* hours = Hours();
    const Engine::Colour before = hours ? hours->Light() : Engine::Colour();
    PlayInstantlyImp();
    if (hours) hours->FadeFrom(before);
    onComplete();
}

void EnvironmentNode::PlayInstantlyImp() {
    NightEvents* night = Hours();
    if (!night) return;
    const bool isDay = environmentConfig.environment == EnvironmentType::Day;
    const bool isLight = isDay || environmentConfig.environment == EnvironmentType::Afternooon;
    SoundManager::Play(isLight ? SoundEvents::DAY_BREAKS : SoundEvents::NIGHT_FALLS);
    night->Host()->SetActive(!isDay);
    if (!isDay) night->SetEnvironment(int(environmentConfig.environment));
    night->ConfigureLights(environmentConfig.lights);
}
