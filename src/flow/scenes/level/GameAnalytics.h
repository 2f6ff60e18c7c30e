#pragma once

#include <memory>
#include <set>
#include <string>

#include "core/UseFramework.h"
#include "engine/register/Types.h"
#include "flow/fsm/FSM.h"

// Measures one level, and tells the analytics how it began, which tools were used and how it ended.
class GameAnalytics : public Engine::Component {
public:
    void OnStart() override;

private:
    void HandleOnStartGame();
    void HandleOnUserMove();
    void HandleOnMatchRuleRaised(MatchRuleBase* rule, const TileList& tiles);
    void HandleOnStartElementDestroy(Match3BoardElement* element);
    void HandleOnElementDestroyed(Match3BoardElement* element);
    void HandleOnMatchComboCreated(MatchRuleComboBase* rule);
    void HandleOnBoardShuffleStarted() { totalReshuffles++; }
    void HandleOnPowerUpFinished(const std::string& id);
    void HandleOnStateChanged(FSM* fsm, FSM::StateI* previous, FSM::StateI* next);

    void ReportPowerUp(const std::string& id) const;
    Engine::Json LevelParameters() const;
    Engine::Json ResultParameters() const;

    std::string uniqueGameId;
    int initialSpecialTilesCount = 0;
    int userMaxMoves = 0;  // 0 where moves aren't the limit
    int userMoves = 0;
    int maxCombo = 0;
    int accumCombos = 0;  // matches in a row since the last move
    int totalDestroyedTiles = 0;
    int activatedSingleSpecials = 0;
    int activatedMixSpecials = 0;
    int userCreatedSpecials = 0;
    int powerUpUsed = 0;
    int totalReshuffles = 0;
    // Those that the player's swaps have matched: most matches are told when the swap is over and its tiles are gone.
    std::set<Engine::Ref<DefaultTile>> swappedTiles;
    // As it was when the level began: a win moves the player on before the end is told.
    std::shared_ptr<const Engine::Json> baseGameEventParams;

    BOOST_DESCRIBE_CLASS(GameAnalytics, (Engine::Component), (), (), ())
};
