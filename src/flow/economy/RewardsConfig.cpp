/*
 * Looks up the picture for a reward and puts it on an item together with the readable amount. The
 * item asks the shared config by reward name and copes with a missing config, picture or text part
 * by skipping that step.
 */
#include "flow/economy/RewardsConfig.h"

#include <algorithm>

#include "engine/drawing/Sprite.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

REGISTER_CLASS(RewardsConfig)
REGISTER_CLASS(RewardsConfig::RewardData, .As("RewardsConfig+RewardData"))
REGISTER_CLASS(RewardItem)

RewardsConfig* RewardsConfig::Instance() {
    return Engine::Load<RewardsConfig>("RewardsConfig");
}

const RewardsConfig::RewardData* RewardsConfig::operator[](Reward::RewardNames name) const {
    // With duplicate entries the first one wins. The pointer returned leads into rewardsData and
    // is good only until that list changes.
    const auto found = std::find_if(rewardsData.begin(), rewardsData.end(),
                                    [&](const RewardData& data) { return data.rewardType == name; });
    return found == rewardsData.end() ? nullptr : &*found;
}

void RewardItem::SetRewardInfo(const Reward& reward) {
    if (!rewardItemIcon) rewardItemIcon = GetInChildren<Engine::Image>(true);
    if (!rewardItemAmount) rewardItemAmount = GetInChildren<Engine::Text>(true);
    const RewardsConfig* config = RewardsConfig::Instance();
    const auto* data = config ? (*config)[reward.Name] : nullptr;
    // Without an entry the icon keeps the sprite it already had.
    if (rewardItemIcon && data) rewardItemIcon->SetSprite(data->icon);
    if (rewardItemAmount) rewardItemAmount->SetContent(reward.ReadableAmount());
}
