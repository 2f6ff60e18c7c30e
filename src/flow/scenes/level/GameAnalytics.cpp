/*
 * Counts what happens on the board during a level and sends it out as analytics events. OnStart
 * only waits for the game to start; that handler freezes the parameters that must not change,
 * reports the start, and then subscribes to moves, matches, destroyed elements, tools and state
 * changes. The handlers raise counters, which are read when the machine enters its quit state.
 * Each event is built on the frozen parameters and the inventory of the moment, so LevelParameters
 * needs the start handler to have run.
 */
#include "flow/scenes/level/GameAnalytics.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "board/conditions/AbstractWinCondition.h"
#include "board/conditions/MoveLoseCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/spawning/BoardDataProvider.h"
#include "elements/powerups/PowerUpsController.h"
#include "elements/tiles/ComboTileBase.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/system/Random.h"
#include "flow/economy/Reward.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/tutorials/PellwynTutorialManager.h"
#include "matching/ControllerManager.h"
#include "matching/moves/BoardShuffleController.h"
#include "matching/rules/ComboMatchRuleTilesCombined.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/outside/Analytics.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(GameAnalytics)

namespace {

AbstractPowerUp* FindPowerUp(PowerupType type) {
    const PowerUpsSet* set = PowerUpsSet::Instance();
    return set ? set->GetPrefabByPowerUpType(type) : nullptr;
}

// "Hammer x 2, Cross x 0"
std::string Inventory(PowerupSubType subType) {
    // Walks the values of the enum, so the entries keep its order. Types without a prefab or of
    // the other sub type are left out, and an owned amount of 0 is still listed. The text is empty
    // if nothing fits.
    std::string list;
    for (const auto& [name, value] : Engine::EnumSlot<PowerupType>::info->values) {
        const AbstractPowerUp* powerUp = FindPowerUp(PowerupType(value));
        if (!powerUp || powerUp->subType != subType) continue;
        list += Engine::Format("{0}{1} x {2}", list.empty() ? "" : ",", name, powerUp->Amount());
    }
    return list;
}

}  // namespace

void GameAnalytics::OnStart() {
    // One id for each component, sent as missionID, so that the events of one level can be matched
    // with each other.
    uniqueGameId = Engine::Random::Guid();
    Match3BoardGameLogic::Instance()->OnStartGame.Add(this, &GameAnalytics::HandleOnStartGame);
}

void GameAnalytics::HandleOnStartGame() {
    Match3BoardGameLogic* logic = Match3BoardGameLogic::Instance();
    // Removed first, so that another start signal can't replace the frozen parameters or subscribe
    // the handlers twice.
    logic->OnStartGame.Remove(this, &GameAnalytics::HandleOnStartGame);
    AbstractWinCondition* goal = logic->CurrentWinCondition();
    baseGameEventParams = std::make_shared<const Engine::Json>(
        Engine::Json{{"isTutorial", PellwynTutorialManager::Instance() != nullptr},
                     {"context", Engine::NameOf(Savegame::Current().CurrentGameContext())},
                     {"missionID", uniqueGameId},
                     {"missionName", Analytics::NextLevelAnalyticsName()},
                     {"realMissionName", Analytics::NextRealLevelAnalyticsName()},
                     {"winCondition", goal ? goal->GetLevelType(logic->CurrentLoseCondition()) : ""},
                     {"feature", "tbd"}});
    Analytics::LogEvent("missionStarted", LevelParameters());

    // Without a provider the count stays 0.
    if (const auto* provider = logic->CurrentBoardData()->Provider()) {
        initialSpecialTilesCount = int(provider->GetAvailableCombos().size());
    }
    if (const auto* moves = Engine::As<MoveLoseCondition>(logic->CurrentLoseCondition())) {
        userMaxMoves = moves->MovesLeft();
    }
    logic->OnUserMove.Add(this, &GameAnalytics::HandleOnUserMove);
    // The signals of the rules, the elements and the shuffle belong to the classes and not to one
    // object, so a single subscription hears them all.
    MatchRuleBase::OnMatchRuleRaised.Add(this, &GameAnalytics::HandleOnMatchRuleRaised);
    MatchRuleComboBase::OnMatchComboCreated.Add(this, &GameAnalytics::HandleOnMatchComboCreated);
    Match3BoardElement::OnStartElementDestroy.Add(this, &GameAnalytics::HandleOnStartElementDestroy);
    Match3BoardElement::OnAnyElementDestroyed.Add(this, &GameAnalytics::HandleOnElementDestroyed);
    BoardShuffleController::OnBoardShuffleStarted.Add(this, &GameAnalytics::HandleOnBoardShuffleStarted);
    if (auto* powerUps = ControllerManager::Instance()->GetController<PowerUpsController>()) {
        powerUps->OnPowerUpFinished.Add(this, &GameAnalytics::HandleOnPowerUpFinished);
    }
    if (GameFSM* game = GameFSM::Instance()) game->fsm->OnStateChanged.Add(this, &GameAnalytics::HandleOnStateChanged);
}

void GameAnalytics::HandleOnUserMove() {
    userMoves++;
    // The swap's own match is counted in advance, because HandleOnMatchRuleRaised doesn't raise
    // the counter for it. A swap that matches and sets off two more matches goes 1, 2, 3, and
    // maxCombo ends at 3 if it was lower.
    accumCombos = 1;
}

void GameAnalytics::HandleOnStartElementDestroy(Match3BoardElement* element) {
    const auto* tile = Engine::As<DefaultTile>(element);
    // Noted while the tile still carries its flag. The set isn't emptied between moves.
    if (tile && tile->movedByInput) swappedTiles.insert(tile);
}

void GameAnalytics::HandleOnMatchRuleRaised(MatchRuleBase*, const TileList& tiles) {
    const auto isSwapped = [this](const auto& tile) {
        // The null check guards the flag alone; the set is asked in either case.
        return (tile && tile->movedByInput) || swappedTiles.contains(tile);
    };
    // One swapped tile is enough to make the whole match the player's own. It lifts maxCombo to at
    // least 1 and leaves the row of matches as it is.
    if (std::ranges::any_of(tiles, isSwapped)) {
        maxCombo = std::max(maxCombo, 1);
        return;
    }
    // What the bonus after the last goal sets off is no merit of the player.
    const AbstractWinCondition* goal = Match3BoardGameLogic::Instance()->CurrentWinCondition();
    // Once the goal is completed accumCombos stands still, and so maxCombo can't grow through it.
    // Without a goal the counting goes on.
    if (!goal || !goal->isCompleted) accumCombos++;
    maxCombo = std::max(maxCombo, accumCombos);
}

void GameAnalytics::HandleOnElementDestroyed(Match3BoardElement* element) {
    // An element raises one counter at most: a combo tile is counted as a special and not among
    // the ordinary tiles, and other kinds of element aren't counted.
    if (Engine::As<ComboTileBase>(element)) {
        activatedSingleSpecials++;
    } else if (Engine::As<DefaultTile>(element)) {
        totalDestroyedTiles++;
    }
}

void GameAnalytics::HandleOnMatchComboCreated(MatchRuleComboBase* rule) {
    // Combining special tiles counts as using them; what the other combo rules report counts as a
    // special created.
    Engine::As<ComboMatchRuleTilesCombined>(rule) ? activatedMixSpecials++ : userCreatedSpecials++;
}

void GameAnalytics::HandleOnPowerUpFinished(const std::string& id) {
    powerUpUsed++;
    // The counter rises at once, but the report waits for the next frame, and the inventory in it
    // is read then. The lambda keeps its own copy of the id, as the reference may not last that
    // long.
    MonoBehaviorExtensions::DoOnNextFrame(this, {this, [this, id] { ReportPowerUp(id); }});
}

void GameAnalytics::ReportPowerUp(const std::string& id) const {
    const auto type = AbstractPowerUp::PowerUpIdToType(id);
    const AbstractPowerUp* powerUp = type ? FindPowerUp(*type) : nullptr;
    // An id that leads to no known tool is reported as "puUsed".
    const bool isBooster = powerUp && powerUp->subType == PowerupSubType::Booster;
    Engine::Json parameters = LevelParameters();
    parameters["choiceItem"] = id;
    Analytics::LogEvent(isBooster ? "boosterUsed" : "puUsed", parameters);
}

void GameAnalytics::HandleOnStateChanged(FSM*, FSM::StateI* previous, FSM::StateI* next) {
    GameFSM* game = GameFSM::Instance();
    // Only the way into the quit state ends the measuring; other changes of state are passed over.
    if (!game || next != &game->stateQuit) return;
    Engine::Json parameters = LevelParameters();
    parameters.update(ResultParameters());
    // Asked before the previous state, because GameFSM::Leave can pay a win that is due and quit
    // from whatever state the level is in.
    if (game->stateWin.HasPaid()) {
        Engine::Json reward =
            Reward::GetAnalyticsInfo({Reward(Reward::RewardNames::Coins, game->stateWin.TotalLevelCompletedCoins()),
                                      Reward(Reward::RewardNames::Stars, 1)});
        reward["rewardName"] = "missionCompletedReward";
        parameters["reward"] = reward;
        parameters["skipFreeFall"] = game->stateRunning.freeFallSkipped;
        Analytics::LogEvent("missionCompleted", parameters);
    } else if (previous == &game->stateLose) {
        // Running out of moves is a failure; asking for a retry or for the map counts as
        // abandoning. Leaving from a state other than the lost one, without a paid win, sends
        // nothing.
        const bool outOfMoves = game->stateLose.loseReason == GameFSMStateLose::LoseReason::EndOfMoves;
        Analytics::LogEvent(outOfMoves ? "missionFailed" : "missionAbandoned", parameters);
    }
}

Engine::Json GameAnalytics::LevelParameters() const {
    // A copy, so the keys that callers add don't reach the shared parameters.
    Engine::Json parameters = *baseGameEventParams;
    parameters["powerUpInventory"] = Inventory(PowerupSubType::PowerUp);
    parameters["boosterInventory"] = Inventory(PowerupSubType::Booster);
    return parameters;
}

Engine::Json GameAnalytics::ResultParameters() const {
    return {{"totalSpecialsInitial", initialSpecialTilesCount},
            {"userMaxMoves", userMaxMoves},
            {"userMoves", userMoves},
            {"maxCombo", maxCombo},
            {"totalTiles", totalDestroyedTiles},
            {"totalSingleSpecialsComboUsed", activatedSingleSpecials},
            {"totalDoubleSpecialsComboUsed", activatedMixSpecials},
            {"totalSpecialsCombo", userCreatedSpecials},
            {"totalPUUsed", powerUpUsed},
            {"totalReshuffles", totalReshuffles}};
}
