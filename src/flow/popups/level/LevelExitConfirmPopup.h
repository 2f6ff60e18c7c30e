#pragma once

#include "flow/popups/Popup.h"

namespace Engine {
class Text;
}

// Asks before a level is left that has already begun.
class LevelExitConfirmPopup : public Popup {
public:
    static void Show(bool isRetry, Engine::Action onContinue, Engine::Action onExit);

    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    Engine::Ref<Engine::Text> titleLabel;
    Engine::Ref<Engine::Text> loseLifeInfo;
    Engine::Ref<Engine::SceneObject> safeLifeInfo;  // in its place when no life is at stake
    Engine::Action onContinue;
    Engine::Action onExit;

    BOOST_DESCRIBE_CLASS(LevelExitConfirmPopup, (Popup), (), (), (titleLabel, loseLifeInfo, safeLifeInfo))
};
