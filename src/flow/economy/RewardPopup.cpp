/*
 * Shows rewards and awards them when the player presses "collect". Both ways of showing meet in
 * Open, which fills in the rewards between Create and Show, because OnStart builds the items from
 * them. OnCreate prepares the rows and hides the template before that.
 */
#include "flow/economy/RewardPopup.h"

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/ui/LayoutGroup.h"
#include "flow/economy/RewardsConfig.h"
#include "flow/popups/PopupManager.h"

REGISTER_CLASS(RewardPopup)

void RewardPopup::Show(std::vector<Reward> rewards, Engine::Action onDone) {
    Open("Map/RewardPopup", std::move(rewards), std::move(onDone));
}

void RewardPopup::ShowDaily(const std::string& rewards, Engine::Action onDone) {
    Open("Map/DailyRewardPopup", Reward::TryParseRewards(rewards), std::move(onDone));
}

void RewardPopup::Open(const char* name, std::vector<Reward> rewards, Engine::Action onDone) {
    auto* popup = PopupManager::Create<RewardPopup>(name);
    // Without a popup the rewards are given at once, so the player doesn't lose them and onDone
    // still runs.
    if (!popup) return Reward::Award(rewards, onDone);
    popup->rewards = std::move(rewards);
    popup->onDone = std::move(onDone);
    PopupManager::Instance()->Show(popup);
}

void RewardPopup::OnCreate() {
    if (!rewardTemplate) return;
    // With no rows authored, the group around the template serves as the only row.
    if (layoutGroups.empty()) layoutGroups.push_back(rewardTemplate->GetInParents<Engine::LayoutGroup>());
    for (const auto& row : layoutGroups) row->Host()->SetActive(row == layoutGroups.front());
    rewardTemplate->Host()->SetActive(false);
}

void RewardPopup::OnStart() {
    if (!rewardTemplate) return;
    std::size_t row = 0;
    int placed = 0;
    for (const Reward& reward : rewards) {
        const auto* grid = Engine::As<Engine::GridGroup>(layoutGroups[row]);
        // A full grid passes on to the next row, but the last row takes all that is left: with two
        // rows of 3, 7 rewards are placed as 3 and 4. A group that isn't a grid never counts as
        // full.
        if (grid && placed == grid->ConstraintCount() && row + 1 < layoutGroups.size()) {
            layoutGroups[++row]->Host()->SetActive(true);
            placed = 0;
        }
        RewardItem* item = Engine::Instantiate(rewardTemplate, layoutGroups[row]->Host());
        item->SetRewardInfo(reward);
        // The template was switched off in OnCreate, so its copy has to be switched on.
        item->Host()->SetActive(true);
        placed++;
    }
    if (scaleOfFew > 0 && rewards.size() <= 2) layoutGroups[0]->Host()->Parent()->SetLocalScale(scaleOfFew);
}

void RewardPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag != "collect") return;
    // The action holds its own copies, so it doesn't need the popup's members once it runs.
    Close([rewards = rewards, onDone = onDone] { Reward::Award(rewards, onDone); });
}
