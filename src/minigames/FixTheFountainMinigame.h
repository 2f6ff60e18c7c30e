#pragma once

#include <vector>

#include "minigames/MiniGameActivity.h"

// Every leak of the fountain's pipes is mended with a tap.
class FixTheFountainMinigame : public MiniGameActivity {
public:
    bool IsFixed(int leakIdx) const;

    void PrepareToShow() override;
    void EndActivity() override { StopLeakSound(); }
    Engine::SceneObject* ItemTransformToHighlight() override;
    void UIButtonClick_onAnyButtonClick(const std::string& id, UIButtonClick* button) override;
    void OnDestroy() override { StopLeakSound(); }

private:
    void FixLeak(int leakIdx, bool fix);
    void StopLeakSound();

    Engine::Ref<Engine::SceneObject> leaksParent;  // each child is a button with the children "Fixed" and "Broken"
    std::vector<Engine::Ref<Engine::SceneObject>> leaks;
    int fixedLeaks = 0;

    BOOST_DESCRIBE_CLASS(FixTheFountainMinigame, (MiniGameActivity), (), (), (leaksParent))
};
