/*
 * Goes through pMessages in order, whichever button is pressed: the button decides only which lamp
 * blinks. A click opens the bubble with the current message; closing it runs the sequence of the
 * same index and moves currentMessage on. Whether the bubble is open or closed is read from its
 * close button and its scale together. After the last message the win follows with a delay.
 */
#include "minigames/PhoneMiniGame.h"

#include "engine/animation/StateMachine.h"
#include "engine/drawing/Sprite.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "sequences/SequenceBaseGraph.h"
#include "services/state/LocalizationManager.h"

REGISTER_CLASS(PhoneMiniGame)
REGISTER_CLASS(PhoneMiniGame::PhoneButtons, .As("PhoneMiniGame+PhoneButtons"))
REGISTER_CLASS(PhoneMiniGame::PhoneMessages, .As("PhoneMiniGame+PhoneMessages"))

namespace {

constexpr float BubbleTime = 0.3f;

}  // namespace

void PhoneMiniGame::PrepareToShow() {
    bubblePivot->SetLocalScale(0);
    bubbleText->SetContent("");
    deactivateBubbleBtn->SetActive(false);
}

void PhoneMiniGame::UIButtonClick_onAnyButtonClick(const std::string& id, UIButtonClick* button) {
    // A button that was used up while the bubble is there would leave its message without one.
    if (id == "PhoneMiniGameBtn" && IsBubbleClosed()) PlayMessage(button);
    // Any scale but zero will do, so the bubble can be closed while it is still growing.
    const bool isOpen = deactivateBubbleBtn->ActiveSelf() && bubblePivot->LocalScale() != Engine::Zero;
    if (id == "PMGDeactivateBubble" && isOpen) CloseBubble();
}

bool PhoneMiniGame::IsBubbleClosed() const {
    // Both are needed. While the bubble shrinks, for 0.3 seconds, its close button is off already
    // but its scale isn't zero yet, and the next message has to wait.
    return !deactivateBubbleBtn->ActiveSelf() && bubblePivot->LocalScale() == Engine::Zero;
}

void PhoneMiniGame::PlayMessage(UIButtonClick* button) {
    const auto pair = std::ranges::find_if(phoneButtons, [&](const auto& one) { return one.button == button->Host(); });
    if (pair == phoneButtons.end() || currentMessage >= std::ssize(pMessages)) return;
    Engine::ScaleTo(bubblePivot, 1, BubbleTime).SetEase(Engine::Ease::OutBack);
    deactivateBubbleBtn->SetActive(true);
    // Only the click component goes, and its object stays. ItemTransformToHighlight knows a used
    // button by the lack of it.
    Engine::Destroy(button);
    currentAnimator = pair->light->Get<Engine::StateMachine>();
    currentAnimator->SetTrigger("Blinking");

    const PhoneMessages& message = pMessages[currentMessage];
    bubbleText->SetContent(LocalizationManager::Instance()->GetText(message.message));
    characterInMessage->SetSprite(message.character);
    characterInMessage->Host()->SetLocalPosition({message.position, 0});
    characterInMessage->Host()->SetLocalScale(message.scale);
}

void PhoneMiniGame::CloseBubble() {
    deactivateBubbleBtn->SetActive(false);
    // The opening tween may still be running, and would work against the closing one.
    Engine::KillAll(bubblePivot);
    Engine::ScaleTo(bubblePivot, 0, BubbleTime);
    // Before the count moves on, so that message 0 goes with sequence 0. A message without a
    // sequence is closed in silence.
    if (currentMessage < std::ssize(inGameSequences)) RunSequence(inGameSequences[currentMessage]);
    currentMessage++;
    if (currentMessage < std::ssize(pMessages)) {
        // Shows how many messages are left. With three messages and three sprites, the first close
        // gives index 3 - 1 - 1 = 1, the digit 2, and the second gives index 0. There must be at
        // least as many sprites as messages, or at() throws.
        messageNumberImg->SetSprite(messageNumberAssets.at(messageNumberAssets.size() - currentMessage - 1));
        currentAnimator->SetTrigger("Off");
    }
    CheckComplete();
}

void PhoneMiniGame::CheckComplete() {
    // Equality is enough, because the count rises by one for each close and PlayMessage opens
    // nothing past the end.
    if (currentMessage == std::ssize(pMessages)) WinAfter(1);
}

Engine::SceneObject* PhoneMiniGame::ItemTransformToHighlight() {
    if (deactivateBubbleBtn->ActiveSelf()) return nullptr;
    for (const PhoneButtons& pair : phoneButtons) {
        if (pair.button->Get<UIButtonClick>()) return pair.button;
    }
    return nullptr;
}
