#pragma once

#include <map>

#include "core/Framework.h"
#include "engine/objects/Component.h"
#include "engine/register/Types.h"

namespace Gemvale::Core::Data {

// One row of a level's tile table. A negative cap is none; 0 means never.
class LevelTilesData {
public:
    Engine::Ref<DefaultTile> tile;
    float probability = 0;
    int numMaxInBoard = -1;
    int numMaxTotal = -1;

    BOOST_DESCRIBE_CLASS(LevelTilesData, (), (tile, probability, numMaxInBoard, numMaxTotal), (), ())
};

// The board's catalogue: which tiles and cells it can make, and how often each tile comes. A template's typeID is its
// row in the table, which tiles made from it inherit.
class BoardDataProvider : public Engine::Component {
public:
    std::map<int, TileColorType> tileGroups;  // cells of one group share a colour
    std::vector<LevelTilesData> tilesData;

    void InitComponent();
    void InitDictionaries();
    void GetTilesWithNonZeroProbability();
    virtual void LoadCache() {}

    // Templates.
    virtual DefaultTile* GetTilePrefab(Types::TileType tileType, TileColorType tileColor);
    virtual DefaultTile* GetTilePrefabOfColor(TileColorType tileColor);
    virtual DefaultTile* GetTilePrebabForIndex(int index);
    virtual DefaultTile* GetRandomTilePrefab();
    virtual DefaultTile* GetRandomTilePrefabOfColor(TileColorType tileColor);
    virtual DefaultTile* GetRandomTilePrefabOfType(Types::TileType tileType);
    virtual DefaultTile* GetRandomTilePrefabWithNonZeroProbability(const std::vector<TileColorType>* excluyentColors);

    // Copies. A new tile stands far out of sight until it is placed.
    virtual DefaultTile* InstantiateTile(DefaultTile* prefab);
    virtual DefaultTile* GetTile(Types::TileType tileType, TileColorType tileColor);
    virtual DefaultTile* GetRandomTile();  // every row alike, whatever its weight
    // Chance doesn't look at classes, so there is none to be had of a certain one.
    template <class T>
    T* GetRandomTile() {
        return nullptr;
    }
    // Like the first template of this class.
    virtual DefaultTile* GetFirstTile(const Engine::ClassInfo& type);
    template <class T>
    T* GetFirstTile() {
        return dynamic_cast<T*>(GetFirstTile(*Engine::ClassSlot<T>::info));
    }
    void RegisterTile(DefaultTile* /*tile*/) {}
    virtual Match3BoardPiece* GetBoardPiece(BoardPieceType pieceType);
    virtual bool HasBoardPieceOfType(BoardPieceType pieceType);
    virtual AbstractDestroyElementEffect* GetDestroyEffect(const Engine::SceneObject* prefab);
    virtual TargetTravellerElementEffect* GetTravellerEffect(const Engine::SceneObject* prefab,
                                                             Engine::Vector3 position);

    std::vector<TileColorType> GetAvailableColors(bool onlyInBoard) const;
    int numMaxColors() const;
    TileColorType GetColorForIndex(int position) const;
    int GetIndexForColor(TileColorType color) const;
    TileColorType GetRandomColor() const;
    std::vector<TileColorType> GetColorsWithProbabilityInBoard();
    TileColorType GetRandomColorWithProbabilityInBoard();
    std::vector<TileColorType> GetColorsForGroups(const std::vector<int>& groups) const;
    float GetProbabilityOfColor(TileColorType color) const;
    float GetProbabilityOfColorIndex(int position) const { return GetProbabilityOfColor(GetColorForIndex(position)); }
    bool IsColorAvailable(TileColorType color) const { return GetIndexForColor(color) >= 0; }
    std::vector<TileColorType> GetColorsForType(Types::TileType tileType) const;
    TileColorType GetPredominantColor() const;  // that with the highest weight
    // The caps of the colour's first row; 0 without one.
    int GetMaxAppearancesOfColor(TileColorType color) const;
    int GetMaxAppearancesOnBoardOfColor(TileColorType color) const;

    int GetIndexForTile(Types::TileType tileType, TileColorType color) const;
    float GetProbabilityForTile(const DefaultTile* prefab) const;
    void SetProbabilityForTile(const DefaultTile* prefab, float probability);
    void SetMaxTilesInBoard(const DefaultTile* prefab, int maxInBoard, int maxInTotal);
    int GetMaxAppearancesOfTile(const DefaultTile* tile) const;
    int GetMaxAppearancesOnBoardOfTile(const DefaultTile* tile) const;
    // Of a template too, which other boards may have in another row.
    int RowOf(const DefaultTile* tile) const;
    int MaxAppearancesOfRow(int index) const;
    int MaxAppearancesOnBoardOfRow(int index) const;
    TileList GetAvailableCombos() const;
    const std::map<Types::TileType, TileList>& TilePrefabsByType() const { return tilePrefabsByType; }

protected:
    void InitBoardPieceDatabase();

    bool infoInitialized = false;
    Engine::Ref<ProbabilisticBoardController> probabilisticBoardController;
    BoardPieceList boardPiecesPrefabs;
    std::map<BoardPieceType, Engine::Ref<Match3BoardPiece>> boardPiecesPrefabsDictionary;
    std::map<TileColorType, TileList> tilePrefabsByColor;
    std::map<Types::TileType, TileList> tilePrefabsByType;
    TileList tilesAvailables;
    std::vector<LevelTilesData> tilesAvailablesWithNonProbabilityZero;

private:
    BOOST_DESCRIBE_CLASS(BoardDataProvider, (Engine::Component), (tilesData), (), ())
};

}  // namespace Gemvale::Core::Data
