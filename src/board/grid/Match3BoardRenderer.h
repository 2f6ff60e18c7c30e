/*
 * Declares the spacing asset of a board and the component that sets the board up and supplies its
 * tiles. InitComponent is the entry point and calls the virtual setup steps in a fixed order, so a
 * derived renderer can replace single steps without changing the sequence. The spawn overloads
 * differ mainly in how a place is given and which flags they fix, and end in the same few methods.
 * All of them work on boardData, so they need it to be set first.
 */
#pragma once

#include <map>

#include "core/Framework.h"
#include "engine/content/Resources.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Data {

// Where cells stand in the world.
class BoardConfiguration : public Engine::Asset {
public:
    // Distances are steps between neighbouring cells, offsets shift the whole board.
    // LoadDefaultConfiguration copies these values over the renderer's own.
    float HorizontalTileDistance = 1;
    float VerticalTileDistance = 1;
    float HorizontalTileOffset = 0;
    float VerticalTileOffset = 1;
    bool Is3DMode = false;

    BOOST_DESCRIBE_CLASS(BoardConfiguration, (Engine::Asset),
                         (HorizontalTileDistance, VerticalTileDistance, HorizontalTileOffset, VerticalTileOffset,
                          Is3DMode),
                         (), ())
};

// Builds a board from its cells, and is the one place where tiles are made and put onto cells during play.
class Match3BoardRenderer : public Engine::Component {
public:
    // The events are static and shared by all renderers, so a listener tells boards apart by the
    // renderer passed along. This one is raised before the grid is filled, the next after the
    // setup is complete.
    static inline Engine::Event<Match3BoardRenderer*> OnBoardStartedSetup;
    static inline Engine::Event<Match3BoardRenderer*> OnBoardFinishedSetup;
    static inline Engine::Event<> OnDetermineBoardLinksAndNeighbors;
    static inline Engine::Event<> OnRandomGenericColorInitialized;

    // Null on a board without borders of its own; InitComponent looks it up.
    Engine::Ref<Data::BorderManager> BorderManager;
    bool is3DMode = false;
    bool useEditorMode = false;
    // Running state, not authored: raised when a tile is made and reset during setup.
    std::map<Types::TileType, int> numSpawnedTiles;
    // These four hold only while no configuration replaces them.
    float horizontalTileDistance = 1.008f;
    float horizontalTileOffset = 0;
    float verticalTileDistance = 1.008f;
    float verticalTileOffset = 0;
    // Chooses where the cells come from: generated when true, taken from the child objects when
    // false.
    bool autoGenerateRandom = false;
    bool useDefaultConfiguration = true;
    Engine::Ref<BoardConfiguration> boardConfiguration;

    void OnCreate() override;

    BoardData* Board() const;

    // Runs the whole setup in one call. The virtual steps below are called from here and depend on
    // one another's results.
    void InitComponent();
    virtual void LoadDefaultConfiguration();
    virtual void RaiseBoardFinishedSetupEvent();
    virtual void RaiseBoardStartedSetupEvent();
    virtual void SetupBoardTiles();
    virtual void SetupBoardRendering();
    void LoadBoardSetupFromHierarchy();
    void GenerateRandomBoard(int numRows, int numColumns);
    void ConfigureSpawners();

    // Returns null, and leaves the place as it was, when the provider has no piece of this type.
    Match3BoardPiece* SpawnBoardPiece(int row, int column, BoardPieceType boardPieceType, bool autoDestroyOldRef);

    // A tile drawn by the board's chances, made and put onto the cell.
    DefaultTile* SpawnTileAt(int row, int column, const PropertiesData& properties, bool offBoardTile,
                             bool noLockedTiles, bool isBoardSetup, bool onlyColorTile);
    DefaultTile* SpawnTileAt(BoardCoord boardCoord, const PropertiesData& properties, bool offBoardTile,
                             bool noLockedTiles, bool isBoardSetup);
    // A tile of this kind. None when the catalogue has none.
    DefaultTile* SpawnSpecificTileAt(int row, int column, Types::TileType tileType, TileColorType tileColor,
                                     const PropertiesData& properties, bool offBoardTile, bool isBoardSetup,
                                     bool playSpawnAnimation, bool destroyOldTile);
    DefaultTile* SpawnSpecificTileAt(BoardCoord boardCoord, Types::TileType tileType, TileColorType tileColor,
                                     const PropertiesData& properties, bool offBoardTile, bool playSpawnAnimation);
    // During play, in place of the tile that stands there.
    DefaultTile* SpawnSpecificTileAt(BoardCoord place, Types::TileType type, TileColorType colour);
    // Waits until a tile that is being destroyed there has gone.
    void SpawnSafelySpecificTileAt(BoardCoord boardCoord, Types::TileType tileType, TileColorType tileColor,
                                   const PropertiesData& properties, bool offBoardTile);
    // Makes it, but puts it nowhere.
    DefaultTile* SpawnSpecificTile(Types::TileType tileType, TileColorType tileColor, const PropertiesData& properties,
                                   bool isBoardSetup, int health, bool playSpawnAnimation);
    // With isBoardSetup the tile is only referenced by the cell and not initialised; offBoardTile
    // also skips the initialisation but attaches it in full. Returns null when there is no cell at
    // the place.
    Match3BoardPiece* AttachTileToBoardAt(int row, int column, DefaultTile* tile, bool offBoardTile, bool isBoardSetup,
                                          bool resetTilePosition, bool playSpawnAnimation);
    Match3BoardPiece* AttachTileToBoardAt(Match3BoardPiece* boardPiece, DefaultTile* tile, bool offBoardTile,
                                          bool isBoardSetup, bool resetTilePosition, bool playSpawnAnimation);
    // During play, and at once in the middle of its cell.
    Match3BoardPiece* AttachTileToBoardAt(Match3BoardPiece* cell, DefaultTile* tile);

    // SpawnSpecificTile does its own counting, so its callers must not count the tile again.
    void IncrementTileCounter(Types::TileType tileType, TileColorType color);
    void DecrementTileCounter(Types::TileType tileType, TileColorType color);
    void ResetNumTiles();

protected:
    void InitBoardTiles();
    void SetWinConditionsTileGroups();
    void SetWinConditionsTileGroupsForExclusion();
    void SetGroup(int group, TileColorType color);
    void DetermineBoardLinks();

    // Fetched on creation, or by InitComponent if that has not happened yet.
    Engine::Ref<BoardData> boardData;

private:
    // Boost.Describe knows only the members listed here; a new setting has to be added to be seen
    // through it.
    BOOST_DESCRIBE_CLASS(Match3BoardRenderer, (Engine::Component),
                         (is3DMode, useEditorMode, horizontalTileDistance, horizontalTileOffset, verticalTileDistance,
                          verticalTileOffset, autoGenerateRandom, useDefaultConfiguration, boardConfiguration),
                         (), ())
};

}  // namespace Gemvale::Core::Data
