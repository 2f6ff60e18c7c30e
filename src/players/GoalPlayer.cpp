/*
 * Scores swaps of neighbouring cells and taps on special tiles, then makes the move with the
 * highest score. Move() first has Look() rebuild a snapshot in which each cell gets a worth from
 * the open goals. Consider() and ConsiderTap() then add up the worth of the cells a move would
 * clear, and Try() keeps the best in a shared field. The snapshot holds raw pointers into the
 * current board and is good for one move; what lasts between moves is the board's text, the last
 * choice and the refused ones.
 */
#include "players/GoalPlayer.h"

#include <algorithm>
#include <cmath>

#include "board/conditions/CombinedWinCondition.h"
#include "board/conditions/DropTileWinCondition.h"
#include "board/conditions/LayerWinConditions.h"
#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "content/objectives/FourColorsWinCondition.h"
#include "content/objectives/QP_DestroyHoneyBoardPieceWinCondition.h"
#include "content/tiles/QP_ColorAccumulatorController.h"
#include "content/tiles/QP_ColorAccumulatorTile.h"
#include "content/tiles/QP_DefaultBoardPiece.h"
#include "content/tiles/QP_FourColorsTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/tiles/ComboTileBase.h"
#include "matching/ControllerManager.h"
#include "matching/moves/PossibleMatchesController.h"

namespace {

// Looks through the flat list that AddGoal() builds, so a goal nested in a combined one is found
// and a finished one is not.
template <class T>
bool HasOne(const std::vector<AbstractWinCondition*>& goals) {
    return std::ranges::any_of(goals, [](auto* goal) { return dynamic_cast<T*>(goal); });
}

}  // namespace

void GoalPlayer::SeesOnly(double share, std::uint64_t seed) {
    // Drawn once per worthwhile move in Try(): a share of 0.3 notices about three in ten. The same
    // seed repeats the same draws.
    notices = std::bernoulli_distribution(share);
    luck.seed(seed);
}

bool GoalPlayer::Move() {
    Look();
    // The board's text tells whether the last move took effect. A change clears the refused moves,
    // as they may work now. No change after a move means it came to nothing, and unless it is
    // refused here it would score best again and be repeated without end.
    if (const std::string now = board->ToString(); now != before) {
        refused.clear();
        before = now;
    } else if (hasMoved) {
        refused.insert(last);  // swapped back
    }
    hasMoved = false;
    best = {};
    for (int row = 0; row < rows; row++) {
        for (int column = 0; column < columns; column++) {
            Consider(row, column, row, column + 1);
            Consider(row, column, row + 1, column);
            ConsiderTap(row, column);
        }
    }
    // Zero means that no move scored, or that those that did were overlooked or refused.
    if (!best.value) return hasMoved = TakeAny();
    last = best.place;
    DefaultTile* tile = At(best.place[0], best.place[1]).tile;
    // Equal ends mark a tap. Such places come from ConsiderTap(), which has already checked the
    // type, so the static cast holds.
    if (best.place[0] == best.place[2] && best.place[1] == best.place[3]) {
        static_cast<ComboTileBase*>(tile)->DestroyOnTap();
        return hasMoved = true;
    }
    return hasMoved = logic->TryToMoveTile(tile->BoardPiece(), board->At(best.place[2], best.place[3]));
}

GoalPlayer::Seen& GoalPlayer::At(int row, int column) {
    return seen[row * columns + column];
}

bool GoalPlayer::IsInside(int row, int column) const {
    return row >= 0 && column >= 0 && row < rows && column < columns;
}

void GoalPlayer::AddGoal(AbstractWinCondition* goal) {
    // Combined goals are taken apart at any depth, so the list holds single goals with something
    // left to do. A null goal is dropped.
    if (auto* combined = dynamic_cast<CombinedWinCondition*>(goal)) {
        for (const auto& part : combined->Conditions()) AddGoal(part);
    } else if (goal && goal->GetObjectivesLeft() > 0) {
        goals.push_back(goal);
    }
}

void GoalPlayer::Look() {
    board = logic->CurrentBoardData();
    rows = board->BottomRow() + 1;
    columns = board->NumColumns();
    // Goals and sacks come before the cells, because Judge() reads them for each cell.
    goals.clear();
    AddGoal(logic->GetWinCondition());
    wantsHoney = HasOne<QP_DestroyHoneyBoardPieceWinCondition>(goals);
    wantsMoss = HasOne<HitBoardPieceWinCondition>(goals);
    wantsColors = HasOne<FourColorsWinCondition>(goals);
    sacks = board->GetController<QP_ColorAccumulatorController>();
    seen.assign(std::size_t(rows * columns), {});
    for (int row = 0; row < rows; row++) {
        for (int column = 0; column < columns; column++) {
            Match3BoardPiece* cell = board->At(row, column);
            // Holes and empty cells keep the defaults: no worth, no colour and a way of 1000, so
            // they add nothing to a sum and break a run.
            if (!cell || cell->IsEmpty()) continue;
            Seen& here = At(row, column);
            here.cell = cell;
            here.tile = cell->Tile();
            if (here.tile && here.tile->CanBeMatched()) here.color = here.tile->TileColor();
            Judge(here);
        }
    }
    if (HasOne<DropTileWinCondition>(goals)) LookForKeys();
}

void GoalPlayer::LookForKeys() {
    // Repeats until a pass changes nothing. Ways only shrink and never go below 0, so this ends.
    // Going from the bottom row up lets a way down settle quickly; sideways routes may need
    // further passes.
    for (bool changed = true; std::exchange(changed, false);) {
        for (int row = rows - 1; row >= 0; row--) {
            for (int column = 0; column < columns; column++) {
                Seen& here = At(row, column);
                if (!here.cell) continue;
                const auto* cell = dynamic_cast<QP_DefaultBoardPiece*>(here.cell);
                int way = cell && cell->DropperActive ? 0 : here.way;
                // A step down costs 1 and a step sideways 4, and there is none upwards. Two cells
                // above a door the way is 2, right beside it 4.
                if (IsInside(row + 1, column)) way = std::min(way, At(row + 1, column).way + 1);
                for (const int side : {column - 1, column + 1}) {
                    if (IsInside(row, side)) way = std::min(way, At(row, side).way + 4);
                }
                if (way < here.way) here.way = way, changed = true;
            }
        }
    }
    for (int column = 0; column < columns; column++) {
        bool below = false;
        for (int row = 0; row < rows; row++) {
            Seen& here = At(row, column);
            // Under a key, a cell that is nearer to a door than the one above it lies on the key's
            // way down, so clearing it is worth 6 more. In row 0 nothing is above yet, so row - 1
            // is never read there.
            if (below && here.way < At(row - 1, column).way) here.worth += 6;
            if (here.tile && here.tile->TileType() == TileType::DROPPER) below = true;
        }
    }
}

bool GoalPlayer::IsKey(const Seen& here) {
    return here.tile && here.tile->TileType() == TileType::DROPPER;
}

void GoalPlayer::Judge(Seen& here) {
    const BoardPieceType floor = here.cell->boardPieceType;
    const bool isWanted = floor == BoardPieceType::HONEY ? wantsHoney : floor == BoardPieceType::LAYER && wantsMoss;
    // The floor counts apart from the tile, so a wanted cell has worth even when no tile lies on
    // it.
    if (isWanted && here.cell->Health() > 1) here.worth += 10;
    if (!here.tile) return;
    const TileType type = here.tile->TileType();
    const bool isPlain = type == TileType::NORMAL, isSpecial = dynamic_cast<ComboTileBase*>(here.tile);
    // Goals and sacks add up. A plain tile that one goal asks for and one sack allows gets 1 + 10
    // + 8 = 19.
    double worth = isPlain ? 1 : isSpecial ? 4 : 3;
    for (AbstractWinCondition* goal : goals) {
        AbstractWinCondition* part = nullptr;
        if (goal->ContainsTileOf(type, here.tile->TileColor(), part)) worth += 10;
    }
    if (sacks) {
        for (const auto& sack : sacks->GetActiveAccumulators()) {
            if (sack && sack->AllowTile(here.tile)) worth += 8;
        }
    }
    if (type == TileType::WINE_BOTTLE) worth += 12;
    if (type == TileType::DROPPER) worth = 0;  // nothing can break it
    if (wantsColors && dynamic_cast<SizedTileSlave*>(here.tile)) worth += 10;
    here.worth += worth;
    // Leaves out the floor's 10, which counts only when the cell itself is cleared. It stays 0 for
    // tiles that a match next to them doesn't break, and IsHitBeside() relies on that.
    if (here.tile->destructionByNearMatchDestroyed) here.beside = worth;
}

bool GoalPlayer::TakeAny() {
    auto* moves = ControllerManager::Instance()->GetController<PossibleMatchesController>();
    const auto move = moves ? moves->GetFirstPossibleMatch() : nullptr;
    return move && move->tile && logic->TryToMoveTile(move->tile, move->tileMovement);
}

void GoalPlayer::Try(double value, Place place) {
    // The draw comes before the comparison, so each move of positive value uses one, whether or
    // not it would win. Only a strictly higher value replaces the best, so of equal ones the first
    // found stays.
    if (value > 0 && notices(luck) && value > best.value && !refused.contains(place)) best = {value, place};
}

double GoalPlayer::Area(const std::function<bool(int, int)>& isHit) {
    double sum = 0;
    for (int row = 0; row < rows; row++) {
        for (int column = 0; column < columns; column++) {
            if (isHit(row, column)) sum += At(row, column).worth;
        }
    }
    return sum;
}

double GoalPlayer::Line(int row, int column, int width) {
    return Area([=](int r, int c) {
        // A negative row or column switches that half off; with both given, the crossing cell
        // still counts once.
        return (row >= 0 && std::abs(r - row) <= width) || (column >= 0 && std::abs(c - column) <= width);
    });
}

double GoalPlayer::Blast(int row, int column, int radius) {
    return Area([=](int r, int c) {
        const int y = std::abs(r - row), x = std::abs(c - column);
        // The last test cuts the four corners off the square: radius 1 gives a plus of 5 cells,
        // radius 2 gives 25 - 4 = 21.
        return y <= radius && x <= radius && y + x < 2 * radius;
    });
}

double GoalPlayer::OneTarget() {
    double most = 0;
    for (const Seen& here : seen) most = std::max(most, here.worth);
    return most;
}

double GoalPlayer::Butterfly(int row, int column) {
    // The target is the single best cell of the whole board, which counts twice if it also lies in
    // the blast.
    return Blast(row, column, 1) + OneTarget();
}

void GoalPlayer::ConsiderTap(int row, int column) {
    const Seen& here = At(row, column);
    auto* special = dynamic_cast<ComboTileBase*>(here.tile);
    if (!special || !special->destroyOnTap || special->IsLocked() || special->IsRetained()) return;
    const Place place{row, column, row, column};
    switch (special->TileType()) {
        case TileType::SPECIAL_ROW:
        case TileType::SPECIAL_COLUMN:
            Try(Line(row, -1, 0), place);
            break;
        case TileType::SPECIAL_BOMB:
            Try(Blast(row, column, 2), place);
            break;
        case TileType::SPECIAL_AIRPLANE:
            Try(Butterfly(row, column), place);
            break;
        // Other kinds, such as a colour bomb, get no value from a tap.
        default:
            break;
    }
}

void GoalPlayer::Consider(int row, int column, int toRow, int toColumn) {
    if (!IsInside(toRow, toColumn)) return;
    Seen &from = At(row, column), &to = At(toRow, toColumn);
    // Turned round, the first cell has a tile and the second none, so this calls itself once at
    // most.
    if (!from.tile && to.tile) return Consider(toRow, toColumn, row, column);  // into a gap
    if (!from.tile || !to.cell || !from.tile->IsUserMoveable() || (to.tile && !to.tile->IsUserMoveable())) return;
    if (!logic->CanMoveTile(from.tile, to.cell)) return;
    // When only the second tile is special, the move is given from its side, as it is the one that
    // travels and lands on the first cell.
    const Place place{row, column, toRow, toColumn}, back{toRow, toColumn, row, column};
    const bool first = dynamic_cast<ComboTileBase*>(from.tile), second = dynamic_cast<ComboTileBase*>(to.tile);
    if (first && second) {
        Try(Pair(from.tile->TileType(), to.tile->TileType(), toRow, toColumn), place);
    } else if (first) {
        Try(Swapped(from.tile->TileType(), to, toRow, toColumn, row == toRow), place);
    } else if (second) {
        Try(Swapped(to.tile->TileType(), from, row, column, row == toRow), back);
    } else {
        // Tries the swap in the snapshot. Colour and worth change places, while tile, beside and
        // way stay, so both must be swapped back before the next move is scored.
        std::swap(from.color, to.color);
        std::swap(from.worth, to.worth);
        double value = Matched(row, column, toRow, toColumn);
        // The tiles haven't been exchanged, so IsKey() tells where a key was before the move.
        // Getting from way 3 to way 2 adds 4, and moving away takes off as much. Without a match
        // the key's way doesn't count.
        if (value > 0 && IsKey(from)) value += 4 * (from.way - to.way);
        if (value > 0 && IsKey(to)) value += 4 * (to.way - from.way);
        Try(value, place);
        std::swap(from.color, to.color);
        std::swap(from.worth, to.worth);
    }
}

double GoalPlayer::Swapped(TileType type, const Seen& neighbour, int row, int column, bool sideways) {
    switch (type) {
        case TileType::SPECIAL_ROW:
        case TileType::SPECIAL_COLUMN:
            // The direction of the swap picks the line, not the type: sideways clears the row, up
            // or down the column.
            return sideways ? Line(row, -1, 0) : Line(-1, column, 0);
        case TileType::SPECIAL_BOMB:
            return Blast(row, column, 2);
        case TileType::SPECIAL_AIRPLANE:
            return Butterfly(row, column);
        case TileType::SPECIAL_BOMB_COLOR: {
            // Without a colour to look for, the comparison below would gather every cell that has
            // none.
            if (neighbour.color == TileColorType::None) return 0;
            return Area([&](int r, int c) { return At(r, c).color == neighbour.color; });
        }
        default:
            return 0;
    }
}

double GoalPlayer::Pair(TileType one, TileType other, int row, int column) {
    const auto has = [&](TileType type) { return one == type || other == type; };
    // The order of these tests matters: a colour bomb decides before a butterfly, and a butterfly
    // before a bomb, so each mixed pair ends in the right branch.
    if (one == other && has(TileType::SPECIAL_BOMB_COLOR)) return Area([](int, int) { return true; });
    if (has(TileType::SPECIAL_BOMB_COLOR)) return 0.6 * Area([](int, int) { return true; });
    if (one == other && has(TileType::SPECIAL_AIRPLANE)) return Blast(row, column, 1) + 3 * OneTarget();
    if (has(TileType::SPECIAL_AIRPLANE)) return Blast(row, column, 1) + 2 * OneTarget() + 8;
    if (one == other && has(TileType::SPECIAL_BOMB)) return Blast(row, column, 3);
    // What remains is lines, alone or with a bomb: one row and one column, or three of each with a
    // bomb.
    return Line(row, column, has(TileType::SPECIAL_BOMB) ? 1 : 0);
}

double GoalPlayer::Matched(int row, int column, int toRow, int toColumn) {
    matched.clear();
    double bonus = 0;
    // Both ends are collected into the same set, so a cell that belongs to two matches is summed
    // once, while the bonuses of both add up.
    for (const auto& [r, c] : {std::pair(row, column), std::pair(toRow, toColumn)}) bonus += Collect(r, c);
    if (matched.empty()) return 0;
    std::set<std::pair<int, int>> beside;
    double sum = bonus;
    for (const auto& [r, c] : matched) {
        sum += At(r, c).worth;
        for (const auto& [y, x] :
             {std::pair(r - 1, c), std::pair(r + 1, c), std::pair(r, c - 1), std::pair(r, c + 1)}) {
            // The set counts a neighbour once, even if it touches several matched cells.
            if (IsInside(y, x) && !matched.contains({y, x}) && IsHitBeside(At(y, x), At(r, c).color))
                beside.insert({y, x});
        }
    }
    for (const auto& [r, c] : beside) sum += At(r, c).beside;
    return sum;
}

bool GoalPlayer::IsHitBeside(const Seen& here, TileColorType color) {
    // A beside other than 0 is given only to cells with a tile, so the tile can be read here.
    return here.beside && (!here.tile->CheckColorOnDestroyedMatch || here.tile->TileColor() == color);
}

double GoalPlayer::Collect(int row, int column) {
    const TileColorType color = At(row, column).color;
    if (color == TileColorType::None) return 0;
    const auto same = [&](int r, int c) { return IsInside(r, c) && At(r, c).color == color; };
    // Runs are measured outwards from the tile itself. With the same colour in columns 2 to 5 of
    // its row, across is 5 - 2 + 1 = 4, which returns 9.
    int left = column, right = column, top = row, bottom = row;
    while (same(row, left - 1)) left--;
    while (same(row, right + 1)) right++;
    while (same(top - 1, column)) top--;
    while (same(bottom + 1, column)) bottom++;
    const int across = right - left + 1, down = bottom - top + 1;
    if (across >= 3)
        for (int c = left; c <= right; c++) matched.insert({row, c});
    if (down >= 3)
        for (int r = top; r <= bottom; r++) matched.insert({r, column});
    // The largest shape decides, so these go from best to least. A plain run of three goes on to
    // the square test and may end with 0, yet its cells are in the set already.
    if (across >= 5 || down >= 5) return 25;
    if (across >= 3 && down >= 3) return 14;
    if (across == 4 || down == 4) return 9;
    // The four possible top left corners of a two by two square that contains this tile.
    for (const auto& [r, c] : {std::pair(row, column), std::pair(row - 1, column), std::pair(row, column - 1),
                               std::pair(row - 1, column - 1)}) {
        if (!same(r, c) || !same(r, c + 1) || !same(r + 1, c) || !same(r + 1, c + 1)) continue;
        // Steps through the square as (0,0), (0,1), (1,0), (1,1).
        for (int i = 0; i < 4; i++) matched.insert({r + i / 2, c + i % 2});
        return 9;
    }
    return 0;
}
