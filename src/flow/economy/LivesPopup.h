#pragma once

#include "engine/objects/Event.h"
#include "flow/popups/PellwynPopup.h"

namespace Engine {
class Text;
}

// Shows the lives and when the next one comes, and sells all of them at once.
class LivesPopup : public PellwynPopup {
public:
    static Engine::Event<> OnLivesRefilled;

    static void Show(Engine::Action onClose = {}, Engine::Action onRefill = {});

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    void Refresh();
    void Refill();

    Engine::Ref<Engine::SceneObject> fullUI;
    Engine::Ref<Engine::SceneObject> rechargingUI;
    Engine::Ref<Engine::SceneObject> buttonOk;
    Engine::Ref<Engine::SceneObject> buttonRefill;
    Engine::Ref<Engine::Text> nextLifeCounter;
    Engine::Ref<Engine::SceneObject> livesPivot;
    Engine::Ref<Engine::SceneObject> heart;
    Engine::Ref<Engine::SceneObject> brokenHeart;  // no life is left
    Engine::Ref<Engine::SceneObject> infiniteLivesPivots;
    Engine::Action onClose;
    Engine::Action onRefill;
    int refillCost = 900;

    BOOST_DESCRIBE_CLASS(LivesPopup, (PellwynPopup), (), (),
                         (fullUI, rechargingUI, buttonOk, buttonRefill, nextLifeCounter, heart, brokenHeart, livesPivot,
                          infiniteLivesPivots))
};
