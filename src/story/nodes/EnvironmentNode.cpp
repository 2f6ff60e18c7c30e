/*
 * Switches the map between day and the darker times by turning the night object off or on, then
 * sets the lamps.
 */
#include "story/nodes/EnvironmentNode.h"

#include "characters/NightEvents.h"
#include "engine/objects/Scene.h"

REGISTER_CLASS(EnvironmentNode)
REGISTER_CLASS(EnvironmentNode::EnvironmentConfig, .As("EnvironmentNode+EnvironmentConfig"))
REGISTER_ENUM(EnvironmentNode::EnvironmentType, .As("EnvironmentNode+EnvironmentType"))

void EnvironmentNode::PlayInstantlyImp() {
    const Engine::SceneObject* environment = Engine::FindByTag("MapEnvironment");
    auto* night = environment ? environment->GetInChildren<NightEvents>(true) : nullptr;
    if (!night) return;
    const bool isDay = environmentConfig.environment == EnvironmentType::Day;
    night->Host()->SetActive(!isDay);
    // Day is -1 and has no place in the lists; Sunrise, for example, passes 2.
    if (!isDay) night->SetEnvironment(int(environmentConfig.environment));
    night->ConfigureLights(environmentConfig.lights);
}
