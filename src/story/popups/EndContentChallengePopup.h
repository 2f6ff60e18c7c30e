#pragma once

#include <string>
#include <vector>

#include "flow/economy/Reward.h"
#include "flow/popups/PellwynPopup.h"
#include "services/state/Savegame.h"

namespace Engine {
class CanvasGroup;
class Text;
}  // namespace Engine
class PopupButton;
class RewardItem;
class UICountdownText;

// What is left to play after the last level: some earlier ones, drawn by lot. Each wins a key, enough keys open a
// chest, and some hours after the last chest there is a new draw. All of its state is in the save game.
class EndContentChallengePopup : public PellwynPopup {
public:
    // A chest on the way, and how many levels it takes to reach it.
    struct RewardView {
        Engine::Ref<Engine::CanvasGroup> canvas;
        Engine::Ref<Engine::Text> requiredLevelsLabel;
        Engine::Ref<PopupButton> button;
        Engine::Ref<Engine::SceneObject> indicator;  // on while its rewards are shown
        int requiredLevels = 0;
        std::vector<Reward> rewards;

        BOOST_DESCRIBE_CLASS(RewardView, (), (canvas, requiredLevelsLabel, button, indicator), (), ())
    };

    static void Show();

    void OnCreate() override;
    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    static Savegame::EndLevelContentProgressionInfo& Challenge();
    static bool IsFinished();
    static void Draw(int levels);
    static void LogEvent(const std::string& _eventName, const Engine::Json& _customParams);

    void FillChests();
    // The first that is still to be won by a player at this level; their number when all are.
    std::size_t ChestAt(int level) const;
    void Refresh();
    void ShowRewardsOf(std::size_t chest);
    void ShowProgress(int level);
    void CountNewKeys();
    void OnChestCollected(std::size_t chest);
    void EndAnimation();

    Engine::Ref<Engine::Text> progressionText;
    Engine::Ref<RewardItem> rewardTemplate;
    std::vector<RewardView> rewardViews;
    Engine::Ref<Engine::SceneObject> activePivot;
    Engine::Ref<Engine::SceneObject> cooldownPivot;
    Engine::Ref<UICountdownText> countdown;
    float newKeyAnimationDuration = 1;
    std::vector<Engine::Ref<RewardItem>> instantiatedRewards;
    bool animating = false;

    BOOST_DESCRIBE_CLASS(EndContentChallengePopup, (PellwynPopup), (), (),
                         (progressionText, rewardTemplate, rewardViews, activePivot, cooldownPivot, countdown,
                          newKeyAnimationDuration))
};
