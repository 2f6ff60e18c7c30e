/*
 * Turns reward texts into rewards, hands them to the player and describes them for display and
 * analytics. The static Award is the way in for giving: it has Give sort each reward by name to
 * lives, coins or power-ups, and saves once at the end. Power-ups and rewards find each other by
 * the spelling of their enum names, in both directions, so renaming a value on one side breaks the
 * link.
 */
#include "flow/economy/Reward.h"

#include <nlohmann/json.hpp>

#include "board/grid/ConfigurationSets.h"
#include "elements/powerups/AbstractPowerUp.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "flow/economy/LivesSystem.h"
#include "services/state/Savegame.h"

REGISTER_ENUM(Reward::RewardNames, .As("Reward+RewardNames"))
REGISTER_ENUM(Reward::RewardTypes, .As("Reward+RewardTypes"))

using Gemvale::Core::Data::PowerUpsSet;
using Gemvale::Core::PowerUps::PowerupSubType;

Reward::Reward(RewardNames name, int amount) : Name(name), Amount(amount) {
    // The type follows from the name here, and later picks the analytics group that the reward
    // goes into.
    const bool isCurrency = name == RewardNames::Coins || name == RewardNames::Stars;
    Type = isCurrency ? RewardTypes::SoftCoin : RewardTypes::Consumable;
}

std::vector<Reward> Reward::TryParseRewards(std::string_view rewards, bool award) {
    std::vector<Reward> found;
    if (Engine::Trim(rewards) == "none") return found;
    while (!rewards.empty()) {
        // In "1000xCoins|2xLives" the bar is at 10, so this part is "1000xCoins" and "2xLives"
        // remains. Without a bar both cuts stop at the size, which empties the text and ends the
        // loop.
        const std::size_t end = std::min(rewards.find('|'), rewards.size());
        const std::string_view part = rewards.substr(0, end);
        rewards.remove_prefix(std::min(end + 1, rewards.size()));

        // The first x separates, as names may hold one too: "3xExtraMoves" gives "3" and
        // "ExtraMoves".
        const std::size_t times = part.find('x');
        if (times == std::string_view::npos) continue;
        const auto name = Engine::ParseEnum<RewardNames>(Engine::Trim(part.substr(times + 1)));
        const int amount = Engine::ParseInt(part.substr(0, times)).value_or(0);
        // An unknown name, an unreadable number, zero or a negative amount drops just this part;
        // the rest is still read.
        if (!name || amount <= 0) continue;
        found.emplace_back(*name, amount);
    }
    if (award) Award(found);
    return found;
}

void Reward::Award(const std::vector<Reward>& rewards, const Engine::Action& note) {
    Savegame& player = Savegame::Current();
    {
        const Match3Engine::LockHold together(player.saveLock);  // lives save by themselves
        for (const Reward& reward : rewards) reward.Give();
        note();
    }
    // One save for the whole list, after the block, so that the lock is let go first and the
    // changes made by note are included.
    player.Save();
}

void Reward::Give() const {
    Savegame& player = Savegame::Current();
    if (Name == RewardNames::Lives) {
        LivesSystem::Instance().AddLives(Amount);
    } else if (Name == RewardNames::UnlimitedLives) {
        LivesSystem::AddInfiniteLivesPeriod(Amount, false);
    } else if (Name == RewardNames::Coins) {
        player.EarnCoins(Amount);
    } else if (const auto type = GetPowerupType(Name)) {
        const PowerUpsSet* set = PowerUpsSet::Instance();
        if (auto* powerUp = set ? set->GetPrefabByPowerUpType(*type) : nullptr) {
            // SetAmount takes the new total, so the amount already held has to be added.
            powerUp->SetAmount(powerUp->Amount() + Amount);
        } else {
            Engine::Log::Error("There is no power-up for the reward " + Engine::NameOf(Name));
        }
    }
}

std::string Reward::ReadableAmount() const {
    if (Name != RewardNames::UnlimitedLives) return std::to_string(Amount);
    const int hours = Amount / 3600;
    // 5400 seconds are 1 hour and 90 minutes, of which the remainder by 60 leaves 30: "1h30m".
    // Seconds short of a full minute are dropped.
    const int minutes = Amount / 60 % 60;
    return (hours != 0 ? std::to_string(hours) + "h" : "") + (minutes > 0 ? std::to_string(minutes) + "m" : "");
}

std::optional<Reward::PowerupType> Reward::GetPowerupType(RewardNames rewardName) {
    std::string name = Engine::NameOf(rewardName);
    for (const std::string_view ending : {"PowerUp", "Booster"}) {
        if (!name.ends_with(ending)) continue;
        // "ExtraRocketsBooster" becomes "ExtraRockets". The result is still none if PowerupType
        // has no such value.
        name.resize(name.size() - ending.size());
        return Engine::ParseEnum<PowerupType>(name);
    }
    return std::nullopt;
}

std::optional<Reward::RewardNames> Reward::GetPowerUpRewardName(PowerupType rewardType) {
    const auto* powerUp = PowerUpsSet::Instance()->GetPrefabByPowerUpType(rewardType);
    // The name of the subType serves as the ending that GetPowerupType cuts off. A type without a
    // prefab is tried as a PowerUp.
    const PowerupSubType kind = powerUp ? powerUp->subType : PowerupSubType::PowerUp;
    const std::string name = Engine::NameOf(rewardType) + Engine::NameOf(kind);
    const auto reward = Engine::ParseEnum<RewardNames>(name);
    if (!reward) Engine::Log::Error("There is no reward " + name);
    return reward;
}

Engine::Json Reward::GetAnalyticsInfo() const {
    if (Type == RewardTypes::Consumable) {
        return {{"item", {{"itemAmount", Amount}, {"itemName", Engine::NameOf(Name)}, {"itemType", "Consumable"}}}};
    }
    return {{"virtualCurrency",
             {{"virtualCurrencyAmount", Amount},
              {"virtualCurrencyName", Engine::NameOf(Name)},
              {"virtualCurrencyType", "SoftCoin"}}}};
}

Engine::Json Reward::GetAnalyticsInfo(const std::vector<Reward>& rewards) {
    // Starts as an object, so an empty list is sent as {} and not as null. Each group's array
    // comes into being with its first push_back, so a group without rewards has no key.
    Engine::Json products = Engine::Json::object();
    for (const RewardTypes type : {RewardTypes::Consumable, RewardTypes::SoftCoin}) {
        for (const Reward& reward : rewards) {
            if (reward.Type != type) continue;
            products[type == RewardTypes::Consumable ? "items" : "virtualCurrencies"].push_back(
                reward.GetAnalyticsInfo());
        }
    }
    return {{"rewardProducts", products}};
}
