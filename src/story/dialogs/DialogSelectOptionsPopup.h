#pragma once

#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "flow/dialogs/DialogSpeaker.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine
class UIButtonClick;

// The panel on which somebody asks, and the player chooses what another one answers.
class DialogSelectOptionsPopup : public Engine::Component {
public:
    // What the player can say.
    struct Answer {
        std::string text;
        const ExpressionIdentifier* expression = nullptr;
        Engine::Action onChosen;  // when the panel has gone
    };

    void Show(const DialogSpeaker* asker, const DialogSpeaker* answerer, const std::string& question,
              const Answer& left, const Answer& right);

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnButtonClick(const std::string& id, UIButtonClick*);

    Engine::Ref<Engine::Text> questionText;
    Engine::Ref<Engine::Text> questionName;
    Engine::Ref<Engine::Image> questionBoxName;
    Engine::Ref<Engine::SceneObject> rightCharacterExpresion;
    Engine::Ref<Engine::Text> rightAnswerText;
    Engine::Ref<Engine::Image> rightBoxName;
    Engine::Ref<Engine::SceneObject> leftCharacterExpresion;
    Engine::Ref<Engine::Text> leftAnswerText;
    Engine::Ref<Engine::Image> leftBoxName;
    std::vector<Engine::Ref<Engine::Text>> answerNamesTexts;

    // Both empty once the player has answered.
    Engine::Action rightAnswer;
    Engine::Action leftAnswer;

    BOOST_DESCRIBE_CLASS(DialogSelectOptionsPopup, (Engine::Component), (), (),
                         (questionText, questionName, questionBoxName, rightCharacterExpresion, rightAnswerText,
                          rightBoxName, leftCharacterExpresion, leftAnswerText, leftBoxName, answerNamesTexts))
};
