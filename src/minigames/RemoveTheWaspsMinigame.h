#pragma once

#include <vector>

#include "minigames/MiniGameActivity.h"

class HoseRotator;

// Wasps' nests are sprayed with a hose until all are gone. A tap on one sends the hose there by itself.
class RemoveTheWaspsMinigame : public MiniGameActivity {
public:
    void PrepareToShow() override;
    void StartActivity() override;
    void EndActivity() override;
    Engine::SceneObject* ItemTransformToHighlight() override;
    void UIButtonClick_onAnyButtonClick(const std::string& id, UIButtonClick* button) override;
    void OnDestroy() override { EndActivity(); }

private:
    struct WaspButtons {
        Engine::Ref<Engine::SceneObject> pivot;
        Engine::Ref<UIButtonClick> waspButton;
    };

    void OnNestRemoved();

    Engine::Ref<Engine::SceneObject> waspsPivot;  // its children are the places of the nests
    Engine::Ref<Engine::SceneObject> waspObject;  // the template of a nest

    Engine::Ref<HoseRotator> hoseRotator;
    int nObjectives = 0;
    std::vector<WaspButtons> wspBtn;

    BOOST_DESCRIBE_CLASS(RemoveTheWaspsMinigame, (MiniGameActivity), (), (), (waspsPivot, waspObject))
};
