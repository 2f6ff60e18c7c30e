#pragma once

#include <vector>

#include "engine/content/Resources.h"
#include "engine/objects/Component.h"
#include "flow/economy/Reward.h"

namespace Engine {
class Image;
class Sprite;
class Text;
}  // namespace Engine

// The picture of each kind of reward.
class RewardsConfig : public Engine::Asset {
public:
    // The picture of a kind of reward.
    struct RewardData {
        Reward::RewardNames rewardType = Reward::RewardNames::Lives;
        Engine::Ref<Engine::Sprite> icon;

        BOOST_DESCRIBE_CLASS(RewardData, (), (rewardType, icon), (), ())
    };

    std::vector<RewardData> rewardsData;

    static RewardsConfig* Instance();
    // None when there is no picture for it.
    const RewardData* operator[](Reward::RewardNames name) const;

    BOOST_DESCRIBE_CLASS(RewardsConfig, (Engine::Asset), (rewardsData), (), ())
};

// One reward with its picture and amount.
class RewardItem : public Engine::Component {
public:
    void SetRewardInfo(const Reward& reward);

private:
    // The first ones below it when they aren't authored.
    Engine::Ref<Engine::Image> rewardItemIcon;
    Engine::Ref<Engine::Text> rewardItemAmount;

    BOOST_DESCRIBE_CLASS(RewardItem, (Engine::Component), (), (), (rewardItemIcon, rewardItemAmount))
};
