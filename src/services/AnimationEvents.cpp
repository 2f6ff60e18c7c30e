/*
 * Lets clip events activate objects and play sounds, but only while the component is enabled; an
 * id that finds no object is ignored.
 */
#include "services/AnimationEvents.h"

#include "services/UniqueId.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(AnimationEvents)

void AnimationEvents::ActivateObject(const std::string& objectId) {
    if (!Enabled()) return;
    if (Engine::SceneObject* object = UniqueIdManager::Find(objectId)) object->SetActive(true);
}

void AnimationEvents::SendSoundEvent(const std::string& event) {
    if (Enabled()) SoundManager::Play(event);
}
