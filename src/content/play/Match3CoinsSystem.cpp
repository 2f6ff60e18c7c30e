/*
 * Adds up the coins of the final party in freeFallCoins, in one of two ways. While the party
 * destroys its combos, a special tile that is destroyed pays at once, shows its coins and is
 * announced through OnCoinsUpdated a little later. When the party is skipped, destroyed tiles are
 * no longer listened to, and the counts that the controller hands over are paid in one sum,
 * without that event.
 */
#include "content/play/Match3CoinsSystem.h"

#include "content/play/QP_FinalPartyController.h"
#include "elements/DefaultTile.h"
#include "engine/drawing/WorldText.h"
#include "matching/ControllerManager.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/PoolManager.h"
#include "services/sound/SoundManager.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(Match3CoinsSystem)

namespace {

constexpr float CoinDepth = -6;
constexpr float TimeToCount = 0.5f;
constexpr float CoinLife = 1.2f;

}  // namespace

void Match3CoinsSystem::OnStart() {
    // Must be known before subscribing, as two of the three events belong to it.
    finalPartyController = ControllerManager::Instance()->GetController<FinalPartyController>();
    SubscribeToButtons(true);
}

void Match3CoinsSystem::OnDestroy() {
    SubscribeToButtons(false);
}

// Adding and removing go through the same lines, so a handler that is added here is also taken off
// in OnDestroy.
void Match3CoinsSystem::SubscribeToButtons(bool subscribe) {
    const auto listen = [&](auto& event, auto handler) {
        if (subscribe) {
            event.Add(this, handler);
        } else {
            event.Remove(this, handler);
        }
    };
    if (finalPartyController)
        listen(finalPartyController->OnFinalPartySkipped, &Match3CoinsSystem::HandleOnFinalPartySkipped);
    if (auto* bonus = Bonus())
        listen(bonus->OnSkipFreeFallCountCoins, &Match3CoinsSystem::HandleOnSkipFreeFallCountCoins);
    listen(Match3BoardElement::OnAnyElementDestroyed, &Match3CoinsSystem::HandleOnAnyElementDestroyed);
}

QP_FinalPartyController* Match3CoinsSystem::Bonus() const {
    return finalPartyController ? Engine::As<QP_FinalPartyController>(finalPartyController) : nullptr;
}

// A type that isn't listed pays 0, which the handler of destroyed elements takes as no award.
int Match3CoinsSystem::GetTileTypeCoins(TileType tileType) {
    const auto* tweaks = TweaksSystem::Instance();
    if (!tweaks) return 0;
    switch (tileType) {
        case TileType::SPECIAL_BOMB:
            return tweaks->TryGetIntValue("CoinsPerBomb", 2);
        case TileType::SPECIAL_ROW:
        case TileType::SPECIAL_COLUMN:
            return tweaks->TryGetIntValue("CoinsPerDirectional", 1);
        case TileType::SPECIAL_BOMB_COLOR:
            return tweaks->TryGetIntValue("CoinsPerColorbomb", 5);
        case TileType::SPECIAL_AIRPLANE:
            return tweaks->TryGetIntValue("CoinsPerSquareMatch", 1);
        default:
            return 0;
    }
}

void Match3CoinsSystem::HandleOnAnyElementDestroyed(Match3BoardElement* element) {
    // The event is static and tells of elements destroyed in ordinary play too. Those pay nothing.
    if (!finalPartyController || !finalPartyController->DestroyingCombos()) return;
    const auto* tile = Engine::As<DefaultTile>(element);
    const int coins = tile && tile->TileType() != TileType::NORMAL ? GetTileTypeCoins(tile->TileType()) : 0;
    if (coins <= 0) return;
    SoundManager::Play(SoundEvents::WIN_BOARD_COIN);
    // The sum grows now, its event comes half a second later. With awards of 2 and 1 that are 0.2
    // seconds apart, the first event already finds 3.
    freeFallCoins += coins;
    ShowCoins(tile->WorldPosition(), coins);
    MonoBehaviorExtensions::DoAfterSeconds(this, TimeToCount, [this] { OnCoinsUpdated(this); });
}

void Match3CoinsSystem::ShowCoins(Engine::Vector3 position, int coins) {
    if (!coinEffect) return;
    position.z = CoinDepth;
    Engine::SceneObject* pop = PoolManager::Get(coinEffect, position);
    if (!pop) return;
    for (auto* text : pop->GetAllInChildren<Engine::WorldText>(true)) text->SetText("+" + std::to_string(coins));
    // The pop came from the pool, so it is switched off and not destroyed. The reference is tested
    // because the object may have gone within these 1.2 seconds.
    MonoBehaviorExtensions::DoAfterSeconds(this, CoinLife, [pop = Engine::Ref(pop)] {
        if (pop) pop->SetActive(false);
    });
}

// What it would have set off is counted at once instead.
void Match3CoinsSystem::HandleOnFinalPartySkipped() {
    Match3BoardElement::OnAnyElementDestroyed.Remove(this, &Match3CoinsSystem::HandleOnAnyElementDestroyed);
}

void Match3CoinsSystem::HandleOnSkipFreeFallCountCoins(const std::map<TileType, int>& counts) {
    // At 2 coins for a bomb and 1 for a row, two bombs and three rows add 7.
    for (const auto& [type, count] : counts) freeFallCoins += GetTileTypeCoins(type) * count;
}
