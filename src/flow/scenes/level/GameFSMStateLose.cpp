/*
 * Decides what follows a lost or abandoned level: more moves for coins, another try or the map.
 * Enter holds back the input and chooses the path by the reason. A purchase runs through Continue,
 * and GoOnPlaying gives the input back once the moves have been counted up. Otherwise
 * ShowRetryIfPossible opens the popup for another try or sends the player to the map. The ways out
 * use GameFSM::Leave, so a win that is due still gets paid.
 */
#include "flow/scenes/level/GameFSMStateLose.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityChecker.h"
#include "engine/objects/Scene.h"
#include "flow/economy/LivesDestroyer.h"
#include "flow/economy/LivesSystem.h"
#include "flow/economy/Reward.h"
#include "flow/economy/StorePopup.h"
#include "flow/popups/level/LevelInfoPopup.h"
#include "flow/popups/level/SoftLosePopup.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/scenes/level/GameMovesLabel.h"
#include "flow/uikit/ObjectiveDisplayer.h"
#include "matching/AbstractTileInput.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/outside/Analytics.h"
#include "services/sound/SoundManager.h"
#include "services/state/Savegame.h"
#include "services/state/TweaksSystem.h"

REGISTER_ENUM(GameFSMStateLoseReason, .As("GameFSMStateLose+LoseReason"))

namespace {

constexpr float TimeToRetry = 0.5f;  // after the popup that offered more moves

// Nothing flies to the goals of a level that has been left.
void CloseGoals() {
    for (auto* goal : Engine::FindAll<ObjectiveDisplayerItem>()) goal->SetEnabled(false);
}

}  // namespace

int GameFSMStateLose::ContinueCost() {
    // Never below 0, because Continue subtracts the cost and a negative one would add coins: -100
    // becomes 0.
    return std::max(TweaksSystem::Instance()->TryGetIntValue("MoreMovesCost", 900), 0);
}

int GameFSMStateLose::ExtraMoves() {
    constexpr int most = 50;  // the table may come from outside, and the player watches each move arrive
    // The result stays within 1 and 50: 0 gives 1 move, and 80 gives 50.
    return std::clamp(TweaksSystem::Instance()->TryGetIntValue("MoreMovesAmount", 5), 1, most);
}

void GameFSMStateLose::Enter(LoseReason reason) {
    loseReason = reason;
    // Kept in a member, so the hold outlasts this call and the change back to the running state.
    // GoOnPlaying releases it.
    inputHold = AbstractTileInput::Hold();
    FSM* machine = fsm;
    // After the last move the goals stay open, since the player may still buy moves and go on
    // collecting.
    if (reason != LoseReason::EndOfMoves) CloseGoals();
    switch (reason) {
        case LoseReason::EndOfMoves:
            if (GameFSM::Instance()->stateRunning.hasShuffleFailed) {
                // More moves would be of no use.
                GameFSM::Instance()->HideBoardUI();
                ShowRetryIfPossible(TimeToRetry);
                break;
            }
            // The popup gets three ways on: buying continues the level, the second opens the
            // store, and refusing leads to another try or the map.
            SoftLosePopup::Show(ContinueCost(), {machine, [this] { Continue(); }}, [] { StorePopup::Show(); },
                                {machine, [this] { ShowRetryIfPossible(TimeToRetry); }});
            break;
        case LoseReason::ExplicitRetry:
            GameFSM::Instance()->HideBoardUI();
            ShowRetryIfPossible(0);
            break;
        case LoseReason::ExplicitQuit:
            GameFSM::Instance()->Leave(GameFSMStateQuitExitType::Map);
            break;
    }
}

void GameFSMStateLose::Continue() {
    const int cost = ContinueCost();
    Savegame& savegame = Savegame::Current();
    savegame.coins -= cost;
    // Saved right after the coins are taken, before the moves are handed out, so the price is on
    // record from then on.
    savegame.Save();
    if (auto* analytics = Analytics::Instance()) {
        const Reward bought(Reward::RewardNames::ExtraMoves, 1);
        analytics->LogVCTransaction("ExtraMoves", std::vector(1, bought.GetAnalyticsInfo()), cost);
    }

    Match3BoardGameLogic::Instance()->SetIsGameOver(false);
    const int extraMoves = ExtraMoves();
    if (auto* label = Engine::FindFirst<GameMovesLabel>(true)) {
        // The label counts the moves up and calls GoOnPlaying at the end. The machine is back in
        // its running state meanwhile, but the input stays held.
        label->AddMoves(extraMoves, [this, extraMoves] { GoOnPlaying(extraMoves); });
    } else {
        GoOnPlaying(extraMoves);
    }
    if (auto* sounds = SoundManager::Instance()) sounds->PlayMusic(SoundEvents::MUSIC_SCENE_GAME);
    fsm->ChangeState(&GameFSM::Instance()->stateRunning);
}

void GameFSMStateLose::GoOnPlaying(int extraMoves) {
    // The player may have left while the moves were counted up.
    const GameFSM* game = GameFSM::Instance();
    if (game->fsm->currentState != &game->stateRunning) return;
    auto* logic = Match3BoardGameLogic::Instance();
    logic->Restart();
    // A time limit has been given its whole time by the restart.
    logic->UpdateConditions(extraMoves, 0);
    // Released only now that the conditions have the new moves, so no swap can come before them.
    inputHold = {};
    StabilityChecker::Instance()->Check();
}

void GameFSMStateLose::ShowRetryIfPossible(float delay) {
    const auto& lives = GameFSM::Instance()->livesDestroyer;
    // A last life that this loss can still take leaves none for another try, so the player goes to
    // the map. With 2 lives, or when no life can be taken, the popup opens.
    if (LivesSystem::Instance().Lives() <= 1 && lives && lives->CanDestroyLife()) {
        GameFSM::Instance()->Leave(GameFSMStateQuitExitType::Map);
        return;
    }
    MonoBehaviorExtensions::DoAfterSeconds(fsm, delay, &GameFSMStateLose::ShowRetry);
}

void GameFSMStateLose::ShowRetry() {
    auto* popup = LevelInfoPopup::Show(
        true, [] { GameFSM::Instance()->Leave(GameFSMStateQuitExitType::Retry); },
        [] { GameFSM::Instance()->Leave(GameFSMStateQuitExitType::Map); });
    // A tap beside the popup would close it without a choice, and the level would be left with
    // neither a retry nor a way to the map.
    if (popup) popup->closeOnBackgroundClicked = false;
}
