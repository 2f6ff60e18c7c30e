/*
 * Holds the settings and the cached lookups of a component that plays test moves at an interval.
 * One setting chooses the kind of move and is read again for each try. While testIt is off, no
 * time is counted.
 */
#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core {

// Makes a move every so often: the best one, any one, or an authored list once.
class TileSwitchTest : public Engine::Component {
public:
    enum class TestType { SMART, DUMB, CUSTOM };
    BOOST_DESCRIBE_NESTED_ENUM(TestType, SMART, DUMB, CUSTOM)

    struct SwitchPosition {
        Engine::Vector2 tilePosition{0, 0};  // column and row
        TileMoveDirection direction = TileMoveDirection::Left;

        BOOST_DESCRIBE_CLASS(SwitchPosition, (), (tilePosition, direction), (), ())
    };

    TestType testType = TestType::SMART;
    // Tries made together in one update when timeToTry is up: with SMART or DUMB, 3 of them every
    // 0.5 seconds make about six a second.
    int numMovesPerTry = 1;
    float timeToTry = 0.5f;
    std::vector<SwitchPosition> switchPositions;
    // Has to be set for anything to happen. CUSTOM clears it after its list, so another run needs
    // it set again.
    bool testIt = false;

    void OnUpdate() override;

    bool IsSmart() const { return testType == TestType::SMART; }
    bool IsDumb() const { return testType == TestType::DUMB; }
    bool IsCustom() const { return testType == TestType::CUSTOM; }

    void TrySmartMove();
    void TryDumbMove();

private:
    void TryCustomMoves();
    Match3BoardGameLogic* GameLogic();
    PossibleMatchesController* Moves();
    BoardData* CurrentBoardData();
    bool IsStableBoard() const;

    float time = 0;
    Engine::Ref<Match3BoardGameLogic> gameLogic;
    Engine::Ref<PossibleMatchesController> possibleMatchesController;
    Engine::Ref<BoardData> boardData;  // the first that it saw

    BOOST_DESCRIBE_CLASS(TileSwitchTest, (Engine::Component),
                         (testType, numMovesPerTry, timeToTry, switchPositions, testIt), (), ())
};

}  // namespace Gemvale::Core
