/*
 * Shows coin counts and lets a coin fly to the counter. UICoins gets its number either from
 * SetCoins or, with autoUpdates, from a routine that copies the saved count each frame, which
 * overwrites numbers set by hand. CoinsLabel only shows what it is told.
 */
#include "flow/economy/UICoins.h"

#include "effects/FlyingObject.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "engine/ui/Text.h"
#include "services/PoolManager.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(CoinsLabel)
REGISTER_CLASS(UICoins)

void CoinsLabel::OnCreate() {
    tLabel = Get<Engine::Text>();
    SetCoins(0);
}

void CoinsLabel::SetCoins(int coins) {
    if (tLabel) tLabel->SetContent(std::to_string(coins));
}

void UICoins::OnCreate() {
    SetCoins(0);
}

void UICoins::OnEnable() {
    if (autoUpdates) Engine::StartRoutine(this, Follow());
}

void UICoins::SetCoins(int coins) {
    if (text) text->SetContent(std::to_string(coins));
}

Engine::Routine UICoins::Follow() {
    // Switching autoUpdates off ends the routine; switching it on again takes effect at the next
    // OnEnable.
    while (autoUpdates) {
        SetCoins(Savegame::Current().coins);
        co_await Engine::NextFrame();
    }
}

void UICoins::CoinsAnimation(Engine::SceneObject* origin, Engine::SceneObject* destination, Engine::Action onDone) {
    if (!effectCoin) {
        Engine::Log::Error("[UICoins] There is no object to move");
        // Callers may wait for onDone, so it also runs when no coin can fly.
        return onDone();
    }
    const Engine::Vector3 start = origin->Position() + Engine::Vector3(0.2f, 0, 0);
    auto* coin = PoolManager::Get<FlyingObject>(effectCoin, start);
    if (!coin) return onDone();
    coin->Host()->SetParent(Host()->Parent());
    // Position and scale are set after the parent, because a pooled coin may bring old values
    // along and a new parent can shift them.
    coin->Host()->SetPosition(start);
    coin->Host()->SetLocalScale(1);
    coin->DoFlyAnimation(destination ? destination : icon.Readable(), std::move(onDone));
}
