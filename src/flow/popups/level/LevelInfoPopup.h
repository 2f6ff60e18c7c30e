#pragma once

#include "core/Framework.h"
#include "flow/popups/PellwynPopup.h"

namespace Engine {
class StateMachine;
class Text;
}  // namespace Engine
class BoostersDisplayer;

// Opens a level: its number and goals, and the button that plays it. After a lost level it offers another try.
class LevelInfoPopup : public PellwynPopup {
public:
    static LevelInfoPopup* Show(bool fromGame, Engine::Action onPlay, Engine::Action onClose);

    void OnCreate() override;
    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    void ReportOpened() const;

    // What only one of the two variants shows.
    Engine::Ref<Engine::SceneObject> goTextPlay;
    Engine::Ref<Engine::SceneObject> goTextRetry;
    Engine::Ref<Engine::SceneObject> goCharacter;
    Engine::Ref<Engine::SceneObject> goNormalLives;
    Engine::Ref<Engine::SceneObject> goInfiniteLives;
    Engine::Ref<Engine::StateMachine> baloonAnimator;
    Engine::Ref<BoostersDisplayer> boostersDisplayer;
    Engine::Ref<Gemvale::Core::Data::BoardData> levelData;
    Engine::Action onPlay;
    Engine::Action onClose;
    bool fromGame = false;

    BOOST_DESCRIBE_CLASS(LevelInfoPopup, (PellwynPopup), (), (),
                         (goTextPlay, goTextRetry, goCharacter, goNormalLives, goInfiniteLives, baloonAnimator,
                          boostersDisplayer))
};
