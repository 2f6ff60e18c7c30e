#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Enumerations.h"
#include "engine/objects/Callback.h"
#include "engine/register/Register.h"

// Something that the game gives away. Tuning tables write lists of them as texts: "1000xCoins|2xLives".
class Reward {
public:
    enum class RewardNames {
        Lives,
        Coins,
        Stars,
        HammerPowerUp,
        CrossPowerUp,
        AreaPowerUp,
        ExtraMoves,
        UnlimitedLives,
        ExtraRocketsBooster,
        ExtraBombsBooster,
        ExtraColorBombsBooster
    };
    BOOST_DESCRIBE_NESTED_ENUM(RewardNames, Lives, Coins, Stars, HammerPowerUp, CrossPowerUp, AreaPowerUp, ExtraMoves,
                               UnlimitedLives, ExtraRocketsBooster, ExtraBombsBooster, ExtraColorBombsBooster)
    enum class RewardTypes { SoftCoin, Consumable };
    BOOST_DESCRIBE_NESTED_ENUM(RewardTypes, SoftCoin, Consumable)

    using PowerupType = Gemvale::Core::PowerUps::PowerupType;

    Reward() = default;
    Reward(RewardNames name, int amount);

    RewardNames Name = RewardNames::Coins;
    RewardTypes Type = RewardTypes::SoftCoin;
    int Amount = 0;  // of unlimited lives: seconds

    // Parts that can't be read are passed over; "none" gives nothing. Awards them at once, if wanted.
    static std::vector<Reward> TryParseRewards(std::string_view rewards, bool award = false);
    // Gives it to the player, for good.
    void Award() const { Award(std::vector(1, *this)); }
    // What notes that the player had them is stored in the same step.
    static void Award(const std::vector<Reward>& rewards, const Engine::Action& note = {});
    // "3", or "1h30m" of unlimited lives.
    std::string ReadableAmount() const;

    // "HammerPowerUp" is the power-up "Hammer"; other rewards are none.
    static std::optional<PowerupType> GetPowerupType(RewardNames rewardName);
    // None, and an error, when it can't be given away.
    static std::optional<RewardNames> GetPowerUpRewardName(PowerupType rewardType);

    // As the analytics want it.
    Engine::Json GetAnalyticsInfo() const;
    static Engine::Json GetAnalyticsInfo(const std::vector<Reward>& rewards);

private:
    void Give() const;
};
