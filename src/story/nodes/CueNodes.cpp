/*
 * Plays small story steps: sounds and analytics finish at once, a pause when its time is up.
 */
#include "story/nodes/CueNodes.h"

#include "engine/objects/Routine.h"
#include "engine/register/Register.h"
#include "services/outside/FTUELogger.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(NodeWaitForSeconds)
REGISTER_CLASS(NodePlaySound)
REGISTER_CLASS(FTUENode)
REGISTER_CLASS(NodeUnlockImage)

void NodeWaitForSeconds::PlayImp(Engine::Action onComplete) {
    // Zero or less needs no timer, in keeping with ImmediateDuration, which turns -1 into 0.
    if (seconds <= 0) return onComplete();
    Engine::After(this, seconds, std::move(onComplete));
}

void NodePlaySound::PlayImp(Engine::Action onComplete) {
    SoundManager::Play(eventSound);
    onComplete();
}

void FTUENode::PlayImp(Engine::Action onComplete) {
    FTUELogger::LogFTUEAnalytic(ftueAnalyticsID);
    onComplete();
}
