#pragma once

#include <functional>
#include <map>

#include "board/spawning/BoardDataProvider.h"

namespace Gemvale::Core::Data {

// A row of the tile table, in the order in which a draw visits it.
class ColorProbabilityOrder {
public:
    int index = 0;
    float probability = 0;

    // Negative when this one comes first, which the likelier does.
    int CompareTo(const ColorProbabilityOrder* other) const {
        return other ? (other->probability > probability) - (other->probability < probability) : 1;
    }
};

// Draws the next tile of a board by weight, and counts how many of each there are, so that caps hold. Rows are those of
// the board's catalogue; -1 is none.
class ProbabilisticBoardController : public Engine::Component {
public:
    using ExcludedColors = std::vector<TileColorType>;

    void OnEnable() override;
    void OnDisable() override;

    void InitComponent(bool forceInit);
    Data::BoardData* BoardData() const;
    void SetBoardData(Data::BoardData* value);
    float TileTotalCount() const { return tileTotalCount; }
    void SetTileTotalCount(float value);  // weighs the colours anew
    const std::map<int, int>& TileColorCount() const { return tileColorCount; }
    int NumTilesInBoardOfColor(const DefaultTile* tile) const;
    int NumTilesInBoardOfColor(int tileID) const;
    int NumTotalTilesOfColor(const DefaultTile* tile) const;  // since the level began
    bool CanSpawnType(Types::TileType tileType) const;

    // None excluded when the list is missing.
    int GetRandomTilePrefab(const ExcludedColors* excluyentColors);
    int GetRandomTileColorForType(Types::TileType type, const ExcludedColors* excluyentColors);
    int GetRandomTileTypeForColor(TileColorType color, const ExcludedColors* excluyentColors);
    int GetTile(Types::TileType type, TileColorType color, const ExcludedColors* excluyentColors, bool withProbability);
    TileColorType GetPredominantColorInBoard(bool includeWinCondColors);
    float GetTileProbability(Types::TileType type, TileColorType color) const;
    // Among the rows that the last draw has visited.
    int GetTileProbabilityIndex(Types::TileType type, TileColorType color) const;
    // All rows when none would be left.
    std::vector<LevelTilesData> FilterTilesAvailable(const ExcludedColors* excluyentColors) const;

    // Serves one of the next draws of any tile, in place of the weights.
    void AddInmediateSpawnRule(std::shared_ptr<TileSpawnRule> spawnRule);
    int ConsumeInmediateSpawnRule(const ExcludedColors* excluyentColors);

    void SetCustomColorProbability(const std::map<int, float>& probs);
    void DisableCustomColorProbability();
    void EqualColorProbability();
    void SetTileProbability(Types::TileType type, TileColorType color, float probability);
    void SetMaxInBoad(Types::TileType type, TileColorType color, int maxInBoard);

protected:
    void LinkEvents();
    void UnlinkEvents();
    void HandleOnAnyTileAttachedToBoard(DefaultTile* tile);
    void HandleOnAnyDestroyed(Match3BoardElement* element);
    void OnBoardFinishedSetupEvent(Match3BoardRenderer* renderer);
    void SortList(const ExcludedColors* excluyentColors, Types::TileType tileType, bool useColorBoardProbabilistics);
    // Rows of the last SortList that suit and have reached no cap.
    using Suits = std::function<bool(int row)>;
    std::vector<int> FreeRows(const Suits& suits, bool withWeight) const;
    // One of them by weight, or none. A capped row hands its share on to the next in the order.
    int Draw(const Suits& suits);
    // What somebody asks for may also have no weight, where nothing with one is free.
    int DrawAskedFor(const Suits& suits, const ExcludedColors* excluyentColors);
    bool IsBelowCaps(int row) const;
    bool IsOnOwnBoard(const Match3BoardElement* element) const;
    int GetRandomRow(const ExcludedColors* excluyentColors);

    std::vector<LevelTilesData> tilesAvailables;
    std::vector<ColorProbabilityOrder> probabilityList;
    std::vector<std::shared_ptr<TileSpawnRule>> inmediateSpawnRuleList;
    std::map<int, int> tileColorCount;
    std::map<int, int> tileColorCountInSession;
    float tileTotalCount = 0;
    std::map<int, float> colorProbability;
    float colorProbabilitySum = 0;
    Engine::Ref<BoardDataProvider> provider;
    mutable Engine::Ref<Data::BoardData> boardData;
    bool initialized = false;
    bool linked = false;
    bool customColorProbability = false;

private:
    bool hasRunOut = false;  // and has said so

    BOOST_DESCRIBE_CLASS(ProbabilisticBoardController, (Engine::Component), (), (), ())
};

}  // namespace Gemvale::Core::Data
