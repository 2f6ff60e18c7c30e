#pragma once

#include <string>

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class ClipPlayer;
class Text;
}  // namespace Engine

// The balloon in which somebody of the hotel explains the game.
class PellwynTutorialPanel : public Engine::Component {
public:
    Engine::Ref<Engine::Text> messageText;
    Engine::Ref<Engine::Text> continueText;

    void Show(const std::string& messageKey, Engine::Vector3 localPosition, Engine::Action onDone = {});
    void Hide(Engine::Action onDone = {});

    void OnCreate() override;
    void OnUpdate() override { Place(); }

private:
    void Play(const std::string& clip, Engine::Action onDone);
    void Place();

    Engine::Ref<Engine::ClipPlayer> anim;
    Engine::Vector3 position{0, 0, 0};
    Engine::Vector2 landscapeOffset{0, 0};  // beside the board, from the middle of the left edge

    BOOST_DESCRIBE_CLASS(PellwynTutorialPanel, (Engine::Component), (messageText, continueText), (), (landscapeOffset))
};
