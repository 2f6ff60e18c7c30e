#pragma once

#include <string>

#include "engine/objects/Component.h"

namespace Engine {
class Text;
}
class MainUIAnimations;
class Popup;
class UIButtonClick;

// The way from the hotel's grounds into the next level, and to what a player needs on that way.
class HotelGrounds : public Engine::Component {
public:
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void OnButton(const std::string& tag, UIButtonClick* button);
    void OnFrontPopupChanged(Popup* popup);
    void PressPlay();
    void CheckLivesAndShowNextLevel();
    void Leave(const char* scene, const char* transition);

    Engine::Ref<MainUIAnimations> mainUIAnimations;
    Engine::Ref<Engine::Text> levelLabel;  // on the play button
    bool leaving = false;

    BOOST_DESCRIBE_CLASS(HotelGrounds, (Engine::Component), (), (), (mainUIAnimations, levelLabel))
};
