/*
 * Declares the records that a board's cells and tiles are saved as, with defaults for what the
 * data leaves out. They form one tree: BoardElementSO holds the health, cells and tiles branch off
 * from it, and the layered and empty kinds refine those. Serialize fills a record from a component
 * and Deserialize applies it to one, while the protected overrides supply the id, name and keys.
 */
#pragma once

#include "levelio/SpawnRecords.h"

namespace Gemvale::Serialization {

// What cells and tiles have in common.
class BoardElementSO : public SerializableObjectWithDataSet {
public:
    // Not applied to elements that lock their initial health.
    int health = 0;

    void Serialize(Engine::Component* obj) override;
    void Deserialize(Engine::Component* obj) override;

    // Reflection sees only the members listed here, so a new field has to be added to this list as
    // well as to the class.
    BOOST_DESCRIBE_CLASS(BoardElementSO, (SerializableObjectWithDataSet), (health), (), ())
};

// A cell of the board.
class BoardPieceSO : public BoardElementSO {
public:
    BoardPieceType type = BoardPieceType::DEFAULT;
    // Read from the cell's board position; on the way back they go into its name.
    int row = 0;
    int col = 0;
    bool isEmpty = false;
    bool allowTileDestroy = false;
    bool autoDetermineLinks = false;
    bool avoidRaiseTileChangedEvent = false;
    TileMoveDirection gravityDirection = TileMoveDirection::Bottom;
    int gravityIndex = 0;
    std::optional<TileSpawnerInfo> tileSpawnerInfo;  // only cells that have it make new tiles
    // Its entries are the tiles standing on the cell when there are some, otherwise those of the
    // cell's own rule.
    std::optional<TileSpawnRuleInfo> initialTileSpawnRule;

    void Serialize(Engine::Component* obj) override;
    void Deserialize(Engine::Component* obj) override;

protected:
    std::string SerializeId(Engine::Component* obj) override;
    std::string SerializeName(Engine::Component* obj) override;
    std::string DeserializeName(Engine::Component* obj) override;

private:
    BOOST_DESCRIBE_CLASS(BoardPieceSO, (BoardElementSO),
                         (type, row, col, isEmpty, allowTileDestroy, autoDetermineLinks, avoidRaiseTileChangedEvent,
                          gravityDirection, gravityIndex, tileSpawnerInfo, initialTileSpawnRule),
                         (), ())
};

// A cell with layers that wear off.
class LayeredBoardPieceSO : public BoardPieceSO {
public:
    bool destroyLayerOnDestroyTile = false;
    bool destroyLayerOnRemoveTile = false;  // has no meaning any more
    bool destroyLayerOnDetachTile = false;
    bool destroyLayerOnNearbyMatch = false;

protected:
    // Names three of the four flags; destroyLayerOnRemoveTile is left out.
    std::vector<KeyMember> Keys() const override;

private:
    BOOST_DESCRIBE_CLASS(LayeredBoardPieceSO, (BoardPieceSO),
                         (destroyLayerOnDestroyTile, destroyLayerOnRemoveTile, destroyLayerOnDetachTile,
                          destroyLayerOnNearbyMatch),
                         (), ())
};

// A tile that stands on the board from the start.
class DefaultTileSO : public BoardElementSO {
public:
    Types::TileType type = Types::TileType::NORMAL;
    TileColorType color = TileColorType::None;

    void Serialize(Engine::Component* obj) override;
    void Deserialize(Engine::Component* obj) override;

protected:
    std::string SerializeId(Engine::Component* obj) override;

private:
    BOOST_DESCRIBE_CLASS(DefaultTileSO, (BoardElementSO), (type, color), (), ())
};

// Adds no data of its own; it gives LayeredTile a record class to be bound to.
class LayeredTileSO : public DefaultTileSO {
    BOOST_DESCRIBE_CLASS(LayeredTileSO, (DefaultTileSO), (), (), ())
};

}  // namespace Gemvale::Serialization

// A hole: only its place and kind count.
class EmptyBoardPieceSO : public Gemvale::Serialization::BoardPieceSO {
public:
    // Both replace the inherited versions instead of extending them, so a field added to
    // BoardPieceSO is not carried over for holes.
    void Serialize(Engine::Component* obj) override;
    void Deserialize(Engine::Component* obj) override;

    BOOST_DESCRIBE_CLASS(EmptyBoardPieceSO, (Gemvale::Serialization::BoardPieceSO), (), (), ())
};
