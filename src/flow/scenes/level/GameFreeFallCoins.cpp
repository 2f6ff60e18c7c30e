#include "flow/scenes/level/GameFreeFallCoins.h"

#include <algorithm>

#include "board/level/Match3BoardGameLogic.h"
#include "content/play/Match3CoinsSystem.h"
#include "elements/bonus/FinalPartyController.h"
#include "engine/objects/Scene.h"
#include "engine/ui/Text.h"
#include "matching/ControllerManager.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(GameFreeFallCoins)

namespace {

constexpr float SwapTime = 0.2f;
constexpr float SwapDelay = 0.1f;

}  // namespace

int GameFreeFallCoins::CoinsPerLevel() {
    constexpr int most = 1'000'000;  // the table may come from outside, and more is added
    return std::clamp(TweaksSystem::Instance()->TryGetIntValue("CoinsPerLevelCompleted", 50), 0, most);
}

void GameFreeFallCoins::OnCreate() {
    coinsSystem = Engine::FindFirst<Match3CoinsSystem>();
    objectiveTargets->SetActive(true);
    objectiveCoins->SetActive(false);
    Match3BoardGameLogic::Instance()->OnStartGame.Add(this, &GameFreeFallCoins::HandleOnStartGame);
    if (coinsSystem) coinsSystem->OnCoinsUpdated.Add(this, &GameFreeFallCoins::HandleOnCoinsUpdated);
}

void GameFreeFallCoins::OnDestroy() {
    if (auto* logic = Match3BoardGameLogic::Existing()) {
        logic->OnStartGame.Remove(this, &GameFreeFallCoins::HandleOnStartGame);
    }
    if (coinsSystem) coinsSystem->OnCoinsUpdated.Remove(this, &GameFreeFallCoins::HandleOnCoinsUpdated);
    if (auto* bonus = ControllerManager::Find<FinalPartyController>()) {
        bonus->OnFinalPartyStarted.Remove(this, &GameFreeFallCoins::HandleOnFinalPartyStarted);
    }
}

void GameFreeFallCoins::HandleOnStartGame() {
    if (auto* bonus = ControllerManager::Find<FinalPartyController>())
        bonus->OnFinalPartyStarted.Add(this, &GameFreeFallCoins::HandleOnFinalPartyStarted);
}

void GameFreeFallCoins::HandleOnFinalPartyStarted() {
    if (!Match3BoardGameLogic::Instance()->IsGameOver()) return;  // the next board needs the goals' place
    UpdateCoins(false);
    Engine::ScaleTo(objectiveTargets, 0, SwapTime).OnComplete({this, [this] { objectiveTargets->SetActive(false); }});
    objectiveCoins->SetActive(true);
    objectiveCoins->SetLocalScale(0);
    Engine::ScaleTo(objectiveCoins, 1, SwapTime).SetDelay(SwapDelay).SetEase(Engine::Ease::OutQuad);
}

void GameFreeFallCoins::HandleOnCoinsUpdated(Match3CoinsSystem*) {
    UpdateCoins(true);
}

void GameFreeFallCoins::UpdateCoins(bool animated) {
    coinsText->SetContent(std::to_string(CoinsPerLevel() + (coinsSystem ? coinsSystem->freeFallCoins : 0)));
    if (animated && !displayTween.IsPlaying()) {
        displayTween = Engine::PunchScale(objectiveCoins, {0.2f, 0.2f, 0.2f}, 0.3f, 1, 0.1f);
    }
}
