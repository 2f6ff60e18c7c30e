#pragma once

#include <vector>

#include "flow/economy/Reward.h"
#include "flow/popups/PellwynPopup.h"

namespace Engine {
class LayoutGroup;
}
class RewardItem;

// Shows what the player gets, and gives it when they collect it.
class RewardPopup : public PellwynPopup {
public:
    // onDone comes once they are the player's, and what it changes is stored with them.
    static void Show(std::vector<Reward> rewards, Engine::Action onDone = {});
    // The daily gift; the text is written like those of the tuning tables.
    static void ShowDaily(const std::string& rewards, Engine::Action onDone = {});

    void OnCreate() override;
    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    static void Open(const char* name, std::vector<Reward> rewards, Engine::Action onDone);

    std::vector<Engine::Ref<Engine::LayoutGroup>> layoutGroups;  // rows, filled one after the other
    Engine::Ref<RewardItem> rewardTemplate;
    float scaleOfFew = 0;  // of the rows when they only hold one or two things; 0 is that of more
    std::vector<Reward> rewards;
    Engine::Action onDone;

    BOOST_DESCRIBE_CLASS(RewardPopup, (PellwynPopup), (), (), (layoutGroups, rewardTemplate, scaleOfFew))
};
