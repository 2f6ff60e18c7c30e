#pragma once

#include "elements/powerups/AbstractPowerUp.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core::PowerUps {

// Special tiles that a booster brings: which, and how many.
class PowerUpTileInfo {
public:
    Types::TileType tileType = Types::TileType::NORMAL;
    TileColorType tileColor = TileColorType::None;
    int amount = 0;

    BOOST_DESCRIBE_CLASS(PowerUpTileInfo, (), (tileType, tileColor, amount), (), ())
};

// A booster: turns ordinary tiles into special ones as soon as the board is shown.
class InstanceTilesPowerUp : public AbstractPowerUp {
public:
    // Where the tiles of one kind will stand.
    struct Place {
        PowerUpTileInfo tile;
        std::vector<BoardCoord> coords;
    };

    std::vector<PowerUpTileInfo> tilesConfig;
    bool executeAfterShowBoard = true;
    float timeBeforeExecuteEffectAfterShowBoard = 1.5f;
    float timeBetweenSpawns = 0;
    Engine::Ref<Engine::SceneObject> effectToSpawn;  // decorates each new tile
    bool isBoardReady = false;                       // was shown before the booster was chosen

    void Clean() override;
    void Init() override;
    void Execute(Engine::Action finishCallback) override;

    virtual Engine::Routine SpawnTiles();
    virtual std::vector<Place> SelectBoardCoordsToSpawn();
    virtual bool IsValidBoardPieceToSpawn(const Match3BoardPiece* boardPiece) const;
    virtual bool IsValidTileToChange(const DefaultTile* tile) const;
    virtual void SpawnTile(BoardCoord boardCoord, Types::TileType type, TileColorType color);

    Data::BoardData* BoardData();

protected:
    Engine::Ref<Data::BoardData> boardData;

private:
    void HandleOnShowBoard(Data::BoardData* board);
    void RetainBoardCoords(const std::vector<Place>& places);
    void ReleaseBoardCoords(const std::vector<Place>& places);

    BOOST_DESCRIBE_CLASS(InstanceTilesPowerUp, (AbstractPowerUp),
                         (tilesConfig, executeAfterShowBoard, timeBeforeExecuteEffectAfterShowBoard, timeBetweenSpawns,
                          effectToSpawn),
                         (), ())
};

}  // namespace Gemvale::Core::PowerUps
