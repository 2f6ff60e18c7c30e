#pragma once

#include <vector>

#include "minigames/MiniGameActivity.h"

namespace Engine {
class Image;
class Sprite;
class StateMachine;
class Text;
}  // namespace Engine

// An answering machine. Each button plays the next message in a bubble, once; when the bubble is closed the message is
// talked about, and the last one wins.
class PhoneMiniGame : public MiniGameActivity {
public:
    // A line that may ring, with its lamp.
    struct PhoneButtons {
        Engine::Ref<Engine::SceneObject> button;
        Engine::Ref<Engine::SceneObject> light;  // its state machine knows "Blinking" and "Off"

        BOOST_DESCRIBE_CLASS(PhoneButtons, (), (button, light), (), ())
    };
    // Who is on the line, and what they say.
    struct PhoneMessages {
        std::string message;  // the key of its text
        Engine::Ref<Engine::Sprite> character;
        Engine::Vector2 position{0, 0};
        float scale = 1;

        BOOST_DESCRIBE_CLASS(PhoneMessages, (), (message, character, position, scale), (), ())
    };

    void PrepareToShow() override;
    Engine::SceneObject* ItemTransformToHighlight() override;
    void UIButtonClick_onAnyButtonClick(const std::string& id, UIButtonClick* button) override;

private:
    bool IsBubbleClosed() const;
    void PlayMessage(UIButtonClick* button);
    void CloseBubble();
    void CheckComplete();

    std::vector<Engine::Ref<SequenceGraph>> inGameSequences;  // one for each message
    Engine::Ref<Engine::SceneObject> deactivateBubbleBtn;
    Engine::Ref<Engine::SceneObject> bubblePivot;
    Engine::Ref<Engine::Text> bubbleText;
    Engine::Ref<Engine::Image> messageNumberImg;
    Engine::Ref<Engine::Image> characterInMessage;
    std::vector<PhoneButtons> phoneButtons;
    std::vector<PhoneMessages> pMessages;
    std::vector<Engine::Ref<Engine::Sprite>> messageNumberAssets;  // the digits from 1 upward

    int currentMessage = 0;
    Engine::Ref<Engine::StateMachine> currentAnimator;

    BOOST_DESCRIBE_CLASS(PhoneMiniGame, (MiniGameActivity), (), (),
                         (inGameSequences, deactivateBubbleBtn, bubblePivot, bubbleText, messageNumberImg,
                          characterInMessage, phoneButtons, pMessages, messageNumberAssets))
};
