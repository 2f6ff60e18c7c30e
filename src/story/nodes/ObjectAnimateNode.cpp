/*
 * Looks up a player component by its id and runs a clip on it, either holding the sequence until
 * the clip ends or letting it go on at once.
 */
#include "story/nodes/ObjectAnimateNode.h"

#include "engine/animation/Clip.h"
#include "engine/system/Log.h"
#include "services/UniqueId.h"

REGISTER_CLASS(ObjectAnimateNode)

float ObjectAnimateNode::ImmediateDuration() {
    // An endless clip has no end to wait for, so it counts as 0, like one that can't be loaded.
    const auto* clip = settings.IsEndless() ? nullptr : LoadReferenced<Engine::Clip>(clipRef);
    return clip ? clip->Length() : 0;
}

void ObjectAnimateNode::Play(bool imm, Engine::Action onComplete) {
    auto* player = UniqueIdManager::Find<AnimationPlayer>(componentRef);
    if (!player) {
        Engine::Log::Warning("Animation component not found");
        return onComplete();
    }
    settings.loopAnim = InLoopOutAnimation(LoadReferenced<Engine::Clip>(clipRef));
    if (Waits()) return player->Play(settings, imm, std::move(onComplete));
    player->Play(settings, imm, {});
    onComplete();
}
