#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core::Utils {

class Match3IAPlayer;

// A play test: it keeps the level from ending while the random player plays for a set time, then wins it with moves
// left for the bonus.
class Match3AutomationGamePlayer : public Engine::Component {
public:
    int playtestTimeSeconds = 60;

    void OnEnable() override;
    void OnDisable() override;

    // Goals that count destroyed or dropped tiles, and limits that count moves; others stay as they are.
    static void SetWinObjective(AbstractWinCondition* goal, int objective);
    static void SetLoseObjective(AbstractLoseCondition* limit, int objective);

private:
    Engine::Routine StateRunningWinCoroutine();
    void Match3BoardGameLogicOnOnStartGame();
    void Match3BoardGameLogicOnOnWinFinished();

    Engine::Ref<Match3BoardGameLogic> logic;
    Engine::Ref<Match3IAPlayer> aiPlayer;
    Engine::RoutineHandle stateCoroutine;

    BOOST_DESCRIBE_CLASS(Match3AutomationGamePlayer, (Engine::Component), (playtestTimeSeconds), (), ())
};

}  // namespace Gemvale::Core::Utils
