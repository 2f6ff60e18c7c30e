#include "minigames/FixTheFountainMinigame.h"

#include "engine/register/Register.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "services/sound/SoundEvents.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(FixTheFountainMinigame)

void FixTheFountainMinigame::PrepareToShow() {
    SoundManager::Play(SoundEvents::PIPE_LEAK_START);
    leaks.assign(leaksParent->Children().begin(), leaksParent->Children().end());
    for (int i = 0; i < std::ssize(leaks); i++) FixLeak(i, false);
}

void FixTheFountainMinigame::FixLeak(int leakIdx, bool fix) {
    const Engine::SceneObject* leak = leaks[leakIdx];
    leak->Find("Fixed")->SetActive(fix);
    leak->Find("Broken")->SetActive(!fix);
    leak->Get<UIButtonClick>()->SetEnabled(!fix);
    if (!fix) return;
    SoundManager::Play("UICustomizableItemPanelOut");
    fixedLeaks++;
}

bool FixTheFountainMinigame::IsFixed(int leakIdx) const {
    return leaks[leakIdx]->Find("Fixed")->ActiveSelf();
}

void FixTheFountainMinigame::UIButtonClick_onAnyButtonClick(const std::string& id, UIButtonClick* button) {
    const auto leak = std::ranges::find(leaks, Engine::Ref(button->Host()));
    if (!id.starts_with("Leak") || leak == leaks.end()) return;
    FixLeak(int(leak - leaks.begin()), true);
    if (fixedLeaks < std::ssize(leaks)) return;
    StopLeakSound();
    OnMinigameCompleted();
}

Engine::SceneObject* FixTheFountainMinigame::ItemTransformToHighlight() {
    for (int i = int(leaks.size()) - 1; i >= 0; i--) {
        if (!IsFixed(i)) return leaks[i];
    }
    return nullptr;
}

void FixTheFountainMinigame::StopLeakSound() {
    SoundManager::Play(SoundEvents::PIPE_LEAK_STOP);
}
