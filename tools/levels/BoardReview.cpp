/*
 * Compares what a board's goal asks for with what the board can supply, and throws a ContentError
 * at the first thing that rules out a win. ReviewBoard wraps the board in a Review, whose All
 * looks first at tiles left to chance, then at new tiles slipped in during play, then at the goal.
 * Goal picks the count that fits the kind of goal: tiles drawn plus those the tile table lets
 * come, layers of cells, honey or sacks. Counts are plain ints in which Endless means no bound.
 */
#include "levels/BoardReview.h"

#include <algorithm>
#include <limits>
#include <nlohmann/json.hpp>
#include <optional>

#include "engine/register/JsonText.h"
#include "levelio/LevelRecords.h"

using namespace Gemvale::Serialization;
using Engine::ContentError;
using Engine::Json;

namespace {

using Color = std::optional<TileColorType>;  // none: any

// The largest int, so that a test such as asked > there needs no special case for it.
constexpr int Endless = std::numeric_limits<int>::max();

// Stays at Endless instead of overflowing: Sum(Endless, 1) is Endless. b must not be negative, or
// Endless - b would itself overflow.
int Sum(int a, int b) {
    return a > Endless - b ? Endless : a + b;
}

// A number that is missing or of another kind counts as 0, and a goal that asks for 0 passes Need.
int Number(const Json& params, const char* name) {
    return params.is_object() && params.contains(name) && params[name].is_number() ? params[name].get<int>() : 0;
}

// Rows and columns count from 0 in the data and from 1 in the message.
std::string Place(const BoardPieceSO& cell) {
    return "the cell in row " + std::to_string(cell.row + 1) + ", column " + std::to_string(cell.col + 1);
}

// What stands on a cell at first; null where that is left to chance or there is nothing.
const RuleEntryInfo* TileOn(const BoardPieceSO& cell) {
    // Only the first entry of the rule is looked at. The pointer leads into the board's own data,
    // so it is valid no longer than that.
    const auto& rule = cell.initialTileSpawnRule;
    const bool has = !cell.isEmpty && rule && rule->ruleEntries && !rule->ruleEntries->empty();
    return has ? &rule->ruleEntries->front() : nullptr;
}

// Holds references and raw pointers into the board, so it must not outlive the board or the kinds.
// The constructor leaves out null cells, which spares the other methods that check.
class Review {
public:
    Review(const BoardDataSO& board, const TileKinds& kinds) : board(board), kinds(kinds) {
        for (const auto& cell : *board.boardPieces) {
            if (cell) cells.push_back(cell.get());
        }
    }

    void All() const {
        // A cell that wants an ordinary tile of random color needs at least one such color in the
        // tile table. Cells whose type is random too are not meant here.
        const bool leavesToChance = std::ranges::any_of(cells, [](const BoardPieceSO* cell) {
            const RuleEntryInfo* tile = TileOn(*cell);
            return tile && tile->randomColor && !tile->randomType && tile->spawnType == TileType::NORMAL;
        });
        if (leavesToChance && !ComesByItself(TileType::NORMAL, {}))
            throw ContentError("no tile comes by itself: name some behind \"tiles\"");
        ExtraTiles();
        // A board without a goal has passed once its tiles are checked.
        if (!board.winCond) return;
        if (board.winCond->isCombined || board.winCond->isOptional)
            throw ContentError("its goal is marked as a part of another (comb) or as optional (o), and never wins");
        Goal(*board.winCond);
    }

private:
    // With an empty color, one row of the type in any color is enough.
    bool ComesByItself(TileType type, Color color) const { return Spawned(type, color) > 0; }

    // By the tile table.
    int Spawned(TileType type, Color color) const {
        // Adds up the totals of the rows that fit: limits of 10 and 5 give 15, and one negative
        // limit makes it Endless. Rows with no probability, or with 0 allowed on the board, add
        // nothing.
        int most = 0;
        if (!board.tilesData) return most;
        for (const LevelTileInfo& row : *board.tilesData) {
            const auto kind = kinds.find(row.name);
            if (kind == kinds.end() || kind->second.type != type || (color && kind->second.color != *color)) continue;
            if (row.probability > 0 && row.numMaxInBoard != 0)
                most = Sum(most, row.numMaxTotal < 0 ? Endless : row.numMaxTotal);
        }
        return most;
    }

    // How many such tiles there can be in a whole game.
    int Supply(TileType type, Color color = {}) const {
        // Drawn tiles are certain, while those by chance are bounded by the table. With 3 pink
        // tiles drawn, one spawner and a total of 10 for pink, the result is 3 + min(Endless, 10)
        // = 13.
        int drawn = 0, byChance = 0;
        for (const BoardPieceSO* cell : cells) {
            // One spawner is enough to lift the bound on chance; the table's limit is applied at
            // the end.
            if (cell->tileSpawnerInfo) byChance = Endless;
            const RuleEntryInfo* tile = TileOn(*cell);
            // Without its cover it is an ordinary tile.
            const bool isOfType =
                tile && (tile->spawnType == type ||
                         (type == TileType::NORMAL && tile->spawnType == TileType::NORMAL_TILE_BLOCKER));
            if (!isOfType) continue;
            // A random color may turn out to be the one asked for, so the cell is one more chance
            // and not a certain tile.
            if (tile->randomColor && tile->spawnType == TileType::NORMAL) {
                byChance = Sum(byChance, 1);
            } else if (!color || tile->spawnColor == *color ||
                       (tile->spawnColor == TileColorType::None && ComesByItself(TileType::NORMAL, color))) {
                drawn++;
            }
        }
        // The table says how many of them come at most.
        return Sum(IsExtra(type) ? Endless : drawn, std::min(byChance, Spawned(type, color)));
    }

    // The last point of health is no layer: a cell with health 3 has 2, and one with health 1 or
    // less has none.
    int Layers(BoardPieceType type) const {
        int layers = 0;
        for (const BoardPieceSO* cell : cells) layers += cell->type == type ? std::max(cell->health - 1, 0) : 0;
        return layers;
    }

    // Counts the honey cells within the pot's health, in steps along rows and columns. With health
    // 2, a cell one row and one column away is reached, but one two rows and one column away is
    // not. The pot's cell must have a tile, as TileOn is not checked here; Honey sees to that.
    int Pours(const BoardPieceSO& pot) const {
        return int(std::ranges::count_if(cells, [&](const BoardPieceSO* cell) {
            return cell->type == BoardPieceType::HONEY &&
                   std::abs(cell->row - pot.row) + std::abs(cell->col - pot.col) <= TileOn(pot)->health;
        }));
    }

    // The layers already there plus what the pots pour. A honey cell in reach of two pots counts
    // once for each.
    int Honey() const {
        int honey = Layers(BoardPieceType::HONEY);
        for (const BoardPieceSO* cell : cells) {
            const RuleEntryInfo* tile = TileOn(*cell);
            if (tile && tile->spawnType == TileType::HONEY) honey += Pours(*cell);
        }
        return honey;
    }

    // The kinds that "keys" and the like slip in: of a box its bottles.
    std::vector<TileType> ExtraTypes() const {
        // The types come as often as the controllers name them, so there may be duplicates.
        std::vector<TileType> types;
        if (!board.controllers) return types;
        for (const auto& controller : *board.controllers) {
            const Json params = controller ? controller->ExtraParams() : Json();
            if (!params.is_object() || !params.contains("spawnConfiguration")) continue;
            for (const Json& one : params["spawnConfiguration"]) types.push_back(TileType(Number(one, "tileType")));
        }
        return types;
    }

    // Supply treats such a type as unbounded. Where new boxes are slipped in, that goes for their
    // bottles as well.
    bool IsExtra(TileType type) const {
        const auto types = ExtraTypes();
        return std::ranges::any_of(types, [type](TileType extra) {
            return extra == type || (extra == TileType::WINE_BOX && type == TileType::WINE_BOTTLE);
        });
    }

    // Each new type needs a cell whose spawner lists it. For a box, the spawner must list the
    // bottle, and a box must also stand on the board from the start.
    void ExtraTiles() const {
        for (const TileType asked : ExtraTypes()) {
            const bool isBox = asked == TileType::WINE_BOX;
            const TileType type = isBox ? TileType::WINE_BOTTLE : asked;
            const bool isMade = std::ranges::any_of(cells, [type](const BoardPieceSO* cell) {
                if (!cell->tileSpawnerInfo || !cell->tileSpawnerInfo->possibleSpecialTilesTypes) return false;
                const auto& types = *cell->tileSpawnerInfo->possibleSpecialTilesTypes;
                return std::ranges::find(types, type) != types.end();
            });
            if (!isMade) throw ContentError("no cell makes the new " + Engine::NameOf(type) + "s: draw one with *");
            const bool hasBox = std::ranges::any_of(cells, [](const BoardPieceSO* cell) {
                return TileOn(*cell) && TileOn(*cell)->spawnType == TileType::WINE_BOX;
            });
            if (isBox && !hasBox) throw ContentError("new bottles only come for a box, and there is none");
        }
    }

    // How many of the sacks can be filled. One that can't may stand there as a wall.
    int Sacks(int asked) const {
        // An unfillable sack is a fault only when too few others remain: with two sacks of which
        // one can be filled, a goal of 1 passes and a goal of 2 throws.
        int full = 0;
        std::string fault;
        for (const BoardPieceSO* cell : cells) {
            const RuleEntryInfo* tile = TileOn(*cell);
            if (!tile || tile->spawnType != TileType::COLOR_ACCUMULATOR) continue;
            const TileColorType color = ColorOf(*tile);
            // A sack without a color takes whatever comes, so it can be filled.
            const int there = color == TileColorType::None ? Endless : Supply(TileType::NORMAL, color);
            if (there >= tile->health) {
                full++;
            } else {
                fault = Place(*cell) + ": the sack takes " + std::to_string(tile->health) + " of " +
                        Engine::NameOf(color) + ", and there are " + std::to_string(there);
            }
        }
        // If no sack was at fault, there are simply too few of them, and Need tells so with the
        // numbers.
        if (full < asked && !fault.empty()) throw ContentError(fault);
        return full;
    }

    // None: any.
    static TileColorType ColorOf(const RuleEntryInfo& sack) {
        // The property holds its color as a number in text. Parsing without exceptions turns bad
        // text into None, and so does a number outside the range of colors.
        if (!sack.propertiesData) return TileColorType::None;
        for (const PropertyDataSO& property : sack.propertiesData->properties) {
            if (property.name != "currentColor") continue;
            const Json number = Json::parse(property.serializedValue, nullptr, false);
            const auto color = number.is_number_integer() ? TileColorType(number.get<int>()) : TileColorType::None;
            return color > TileColorType::None && color < TileColorType::Count ? color : TileColorType::None;
        }
        return TileColorType::None;
    }

    static void Need(const AbstractWinConditionSO& goal, int asked, int there) {
        if (asked > there)
            throw ContentError("the goal " + goal.name + " asks for " + std::to_string(asked) + ", and there are " +
                               std::to_string(there));
    }

    // Calls itself for the parts of a combined goal and skips the optional ones, which aren't
    // needed to win. A goal of a kind not named here passes unchecked.
    void Goal(const AbstractWinConditionSO& goal) const {
        if (const auto* several = dynamic_cast<const CombinedWinConditionSO*>(&goal)) {
            if (!several->conditions) return;
            for (const auto& part : *several->conditions) {
                if (part && !part->isOptional) Goal(*part);
            }
        } else if (const auto* tiles = dynamic_cast<const DestroyTileWinConditionSO*>(&goal)) {
            // A goal that doesn't look at the tile type has no single supply to compare with.
            if (tiles->checkTileType) Need(goal, tiles->minTiles, TilesFor(*tiles));
        } else if (const auto* honey = dynamic_cast<const QP_DestroyHoneyBoardPieceWinConditionSO*>(&goal)) {
            // Without a number it was counted from the pots that stand on honey cells.
            if (honey->minHoneyDestroyed == 0)
                throw ContentError("the goal " + goal.name + " has no honey: pots pour only onto honey cells (H0)");
            Need(goal, honey->minHoneyDestroyed, Honey());
        } else {
            const Json params = goal.ExtraParams();
            if (goal.id == "FourColorsWinCondition") {
                constexpr int panes = 4;
                Need(goal, Number(params, "objectiveColors"), panes * Supply(TileType::FOUR_COLORS_TILE));
            } else if (goal.id == "QP_HitBoardPieceWinCondition") {
                Need(goal, Number(params, "MinBoardPieceLayerToDestroy"),
                     Layers(BoardPieceType(Number(params, "boardPieceType"))));
            } else if (goal.id == "QP_DropTileWinCondition") {
                Need(goal, Number(params, "MinDrops"), Supply(TileType::DROPPER));
                const bool hasExit = std::ranges::any_of(cells, [](const BoardPieceSO* cell) {
                    // A cell may have no parameters, and value() throws on anything but an object,
                    // hence the test before it.
                    const Json own = cell->ExtraParams();
                    return own.is_object() && own.value("DropperActive", false);
                });
                if (!hasExit) throw ContentError("the keys have no exit: draw one with !");
            }
        }
    }

    // The count must be in the goal's own unit: hits, sacks that can be filled, or tiles.
    int TilesFor(const DestroyTileWinConditionSO& goal) const {
        if (goal.id == "QP_HitTileWinCondition") {  // each layer is a hit
            int hits = 0;
            for (const BoardPieceSO* cell : cells) {
                const RuleEntryInfo* tile = TileOn(*cell);
                // A tile with health 3 takes 3 hits, and one with health 0 still takes 1.
                if (tile && tile->spawnType == goal.tileType) hits += std::max(tile->health, 1);
            }
            return hits;
        }
        if (goal.tileType == TileType::WINE_BOX && Supply(TileType::WINE_BOTTLE) == 0)
            throw ContentError("the goal " + goal.name + " has no bottles: draw some (V), or ask for new ones");
        if (goal.tileType == TileType::COLOR_ACCUMULATOR) return Sacks(goal.minTiles);
        // The goal's color matters only when it is checked; otherwise the empty Color lets tiles
        // of each color count.
        return Supply(goal.tileType, goal.checkTileColor ? Color(goal.tileColor) : Color());
    }

    const BoardDataSO& board;
    const TileKinds& kinds;
    // Not owned: the board's pieces own them.
    std::vector<const BoardPieceSO*> cells;
};

}  // namespace

void ReviewBoard(const BoardDataSO& board, const TileKinds& kinds) {
    Review(board, kinds).All();
}
