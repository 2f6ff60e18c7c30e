#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/UseFramework.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

// Plays one level from the command line: opens it directly, makes the given moves or lets an automatic player play, and
// tells how it ended.
class LevelRun : public Engine::Component {
public:
    struct Move {
        BoardCoord cell;
        TileMoveDirection direction = TileMoveDirection::Count;  // Count is a tap
    };
    struct Order {
        int level = 1;
        bool autoplay = false;
        std::vector<Move> moves;
        bool endsWithLevel = false;  // then the program ends, and prints the report
        std::uint64_t seed = 0;      // gives the same level again, whatever the player has done before
    };

    // "4,2 Right; 6,1 Top; 3,3 Tap": row, column and direction. Throws a std::invalid_argument.
    static std::vector<Move> ParseMoves(const std::string& text);
    // Instead of the game's first scene.
    static void Begin(const Order& order);
    // One line of JSON about the level, as it ended or as it stands; nothing when none was asked for.
    static std::string Report();
    static bool HasFailed();  // the level could not be played, or got stuck

    void OnCreate() override;
    void OnStart() override;

private:
    void Seed(Match3BoardRenderer* renderer);
    Engine::Routine Play();
    Engine::Routine MakeMoves();
    Engine::Routine GiveUpWhenStuck();
    void FollowLimit(BoardData* previous, BoardData* current);
    void CountMove();
    void NoteWhatIsLeft();
    void OnWon();
    void OnLost();
    void Fail(const std::string& why);
    void Finish(const std::string& result);
    std::string Describe(const std::string& result) const;

    Engine::Ref<Match3BoardGameLogic> logic;
    Engine::Ref<AbstractLoseCondition> limit;
    int movesLeft = 0;
    int movesMade = 0;
    int coinsBefore = 0;
    bool finished = false;

    BOOST_DESCRIBE_CLASS(LevelRun, (Engine::Component), (), (), ())
};
