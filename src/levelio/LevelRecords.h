#pragma once

#include "board/grid/BoardCoordRef.h"
#include "levelio/BoardElementRecords.h"
#include "levelio/ConditionRecords.h"

namespace Gemvale::Serialization {

// The names of the sets from which a board is put together.
class DatabaseInfo {
public:
    std::string boardPieceSet, borderSet, tileSet, winConditionsSet, loseConditionsSet;

    BOOST_DESCRIBE_CLASS(DatabaseInfo, (), (boardPieceSet, borderSet, tileSet, winConditionsSet, loseConditionsSet), (),
                         ())
};

// The size of a board, and how far apart its cells lie.
class BoardSetupInfo {
public:
    bool useDefaultConfiguration = true;
    int rows = 0;
    int columns = 0;
    int visibleRows = 0;
    float horizontalTileDistance = 0;
    float verticalTileDistance = 0;
    float verticalTileOffset = 0;
    float horizontalTileOffset = 0;

    BOOST_DESCRIBE_CLASS(BoardSetupInfo, (),
                         (useDefaultConfiguration, rows, columns, visibleRows, horizontalTileDistance,
                          verticalTileDistance, verticalTileOffset, horizontalTileOffset),
                         (), ())
};

// One row of the tile table.
class LevelTileInfo {
public:
    std::string name;
    float probability = 0;
    int numMaxInBoard = 0;
    int numMaxTotal = 0;

    BOOST_DESCRIBE_CLASS(LevelTileInfo, (), (name, probability, numMaxInBoard, numMaxTotal), (), ())
};

// Which rules of the game apply on a board.
class ConfigLevelInfo {
public:
    bool enableCombos = true;
    bool enableSideMoves = false;
    bool enableReshuffle = true;
    bool enableSpawners = true;
    bool enableBorderManager = true;
    bool enableFinalParty = true;

    BOOST_DESCRIBE_CLASS(ConfigLevelInfo, (),
                         (enableCombos, enableSideMoves, enableReshuffle, enableSpawners, enableBorderManager,
                          enableFinalParty),
                         (), ())
};

// Where a board lies in its scene.
class PositionInfo {
public:
    float x = 0, y = 0, z = 0;

    BOOST_DESCRIBE_CLASS(PositionInfo, (), (x, y, z), (), ())
};

// What looks after one concern of a board.
class BoardControllerSO : public SerializableObject {
public:
    std::string controllerName;  // its class

    void Serialize(Engine::Component* obj) override;
    void Deserialize(Engine::Component* obj) override;

    BOOST_DESCRIBE_CLASS(BoardControllerSO, (SerializableObject), (controllerName), (), ())
};

// One that acts on chosen cells.
class BoardPiecesBoardControllerSO : public BoardControllerSO {
public:
    std::optional<std::vector<BoardCoordRef>> boardPieces;

    void Serialize(Engine::Component* obj) override;
    void Deserialize(Engine::Component* obj) override;

    BOOST_DESCRIBE_CLASS(BoardPiecesBoardControllerSO, (BoardControllerSO), (boardPieces), (), ())
};

// As much of a board as tells what the level is about: its goal, its limit and the tiles in it.
class BoardDataInfoSO : public ISerializableObject {
public:
    std::string id;
    std::string boardTemplateId;
    std::optional<std::vector<LevelTileInfo>> tilesData;
    std::shared_ptr<AbstractWinConditionSO> winCond;
    std::shared_ptr<AbstractLoseConditionSO> loseCond;

    // Throws an Engine::ContentError when no board can be made of it.
    virtual void Check() const {}
    void Serialize(Engine::Component* obj) override;
    void Deserialize(Engine::Component* obj) override;

protected:
    void FillTileTable(BoardData& board) const;
    void AddConditions(BoardData& board) const;

private:
    BOOST_DESCRIBE_CLASS(BoardDataInfoSO, (ISerializableObject), (id, boardTemplateId, tilesData, winCond, loseCond),
                         (), ())
};

// A whole board, from which it can be built.
class BoardDataSO : public BoardDataInfoSO {
public:
    PositionInfo position;
    std::optional<DatabaseInfo> databaseSetup;
    std::optional<BoardSetupInfo> boardSetup;
    std::optional<ConfigLevelInfo> configLevel;
    std::optional<std::vector<std::shared_ptr<BoardControllerSO>>> controllers;
    std::optional<std::vector<std::shared_ptr<BoardPieceSO>>> boardPieces;

    void Check() const override;
    void Serialize(Engine::Component* obj) override;
    void Deserialize(Engine::Component* obj) override;

private:
    void AddFlags(BoardData& board) const;
    void AddPieces(BoardData& board) const;
    void AddControllers(BoardData& board) const;
    Match3BoardPiece* AddPiece(BoardData& board, const std::string& pieceId, int row, int column) const;

    BOOST_DESCRIBE_CLASS(BoardDataSO, (BoardDataInfoSO),
                         (position, databaseSetup, boardSetup, configLevel, controllers, boardPieces), (), ())
};

// A level, in full or as a preview.
class AbstractLevelSO : public ISerializableObject {
public:
    std::string id;
    std::string loseConditionsSet;
    std::shared_ptr<AbstractLoseConditionSO> globalLoseCondition;

    virtual std::vector<std::shared_ptr<BoardDataInfoSO>> Boards() const = 0;
    void Serialize(Engine::Component* obj) override;
    void Deserialize(Engine::Component* obj) override;

    BOOST_DESCRIBE_CLASS(AbstractLevelSO, (ISerializableObject), (id, loseConditionsSet, globalLoseCondition), (), ())
};

// A level in full.
class LevelDataSO : public AbstractLevelSO {
public:
    std::optional<std::vector<std::shared_ptr<BoardDataSO>>> boardDatas;

    std::vector<std::shared_ptr<BoardDataInfoSO>> Boards() const override;
    void Serialize(Engine::Component* obj) override;

    BOOST_DESCRIBE_CLASS(LevelDataSO, (AbstractLevelSO), (boardDatas), (), ())
};

// A level as a preview, before it is played.
class LevelDataInfoSO : public AbstractLevelSO {
public:
    std::optional<std::vector<std::shared_ptr<BoardDataInfoSO>>> boardDatas;

    std::vector<std::shared_ptr<BoardDataInfoSO>> Boards() const override;

    BOOST_DESCRIBE_CLASS(LevelDataInfoSO, (AbstractLevelSO), (boardDatas), (), ())
};

}  // namespace Gemvale::Serialization
