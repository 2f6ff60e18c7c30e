#include "flow/uikit/UIAnimations.h"

#include "engine/animation/StateMachine.h"
#include "engine/register/Register.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(UIAnimations)

namespace {

void Play(const std::string& sound) {
    if (sound.empty()) return;
    if (auto* manager = SoundManager::Instance()) manager->PlaySound(sound);
}

Engine::Routine WhenPlayed(Engine::Ref<Engine::StateMachine> machine, std::string name, Engine::Action onDone) {
    co_await Engine::Until([machine, name] { return machine && machine->CurrentState() == name; });
    co_await Engine::Seconds(machine->CurrentLength());
    onDone();
}

}  // namespace

void UIAnimations::PlayShowAnimation(Engine::Action onDone) {
    Play(showEventSound);
    PlayAnimation(SHOW_TRIGGER_NAME, std::move(onDone));
}

void UIAnimations::PlayHideAnimation(Engine::Action onDone) {
    Play(hideEventSound);
    PlayAnimation(HIDE_TRIGGER_NAME, std::move(onDone));
}

void UIAnimations::PlayAnimation(const std::string& name, Engine::Action onDone) {
    Engine::StateMachine* machine = MyController();
    if (machine) machine->SetTrigger(name);
    notifyCoroutine.Stop();
    if (onDone) notifyCoroutine = Engine::StartRoutine(this, WhenPlayed(machine, name, std::move(onDone)));
}

Engine::StateMachine* UIAnimations::MyController() const {
    return Get<Engine::StateMachine>();
}
