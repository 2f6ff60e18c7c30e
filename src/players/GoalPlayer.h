#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <random>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "core/UseFramework.h"

class QP_ColorAccumulatorController;

// Plays a level as somebody does who looks at the goals: of all swaps and taps it makes the one that brings them on
// most, and of equal ones that with the largest match.
class GoalPlayer {
public:
    explicit GoalPlayer(Match3BoardGameLogic* logic) : logic(logic) {}
    // Overlooks the others. Who sees none of them takes what the game would hint at.
    void SeesOnly(double share, std::uint64_t seed);

    // False when there is nothing to do.
    bool Move();

private:
    using Place = std::array<int, 4>;  // from, to
    struct Seen {
        Match3BoardPiece* cell = nullptr;  // none in a hole
        DefaultTile* tile = nullptr;
        TileColorType color = TileColorType::None;  // None when it can't be matched
        double worth = 0;                           // of taking what is here
        double beside = 0;                          // of a match beside it
        int way = 1000;                             // to a door
    };
    struct Choice {
        double value = 0;
        Place place{};
    };

    Seen& At(int row, int column);
    bool IsInside(int row, int column) const;
    void AddGoal(AbstractWinCondition* goal);
    void Look();
    // How far it is to a door, and what lies below a key and so keeps it from there.
    void LookForKeys();
    static bool IsKey(const Seen& here);
    void Judge(Seen& here);
    // What the game itself would hint at.
    bool TakeAny();
    void Try(double value, Place place);
    double Area(const std::function<bool(int, int)>& isHit);
    double Line(int row, int column, int width);  // a row, a column, or both
    double Blast(int row, int column, int radius);
    double OneTarget();
    double Butterfly(int row, int column);
    void ConsiderTap(int row, int column);
    void Consider(int row, int column, int toRow, int toColumn);
    double Swapped(TileType type, const Seen& neighbour, int row, int column, bool sideways);
    double Pair(TileType one, TileType other, int row, int column);
    // The value of what two swapped tiles match.
    double Matched(int row, int column, int toRow, int toColumn);
    static bool IsHitBeside(const Seen& here, TileColorType color);
    // Adds the match around a tile; gives what the special tile is worth that it makes.
    double Collect(int row, int column);

    Match3BoardGameLogic* logic;
    std::bernoulli_distribution notices{1};
    std::mt19937_64 luck;  // of its own, so that the game stays the same whoever plays it
    BoardData* board = nullptr;
    int rows = 0, columns = 0;
    std::vector<AbstractWinCondition*> goals;  // that are still open
    bool wantsHoney = false, wantsMoss = false, wantsColors = false;
    QP_ColorAccumulatorController* sacks = nullptr;
    std::vector<Seen> seen;
    std::set<std::pair<int, int>> matched;
    Choice best;
    Place last{};
    bool hasMoved = false;
    std::string before;
    std::set<Place> refused;
};
