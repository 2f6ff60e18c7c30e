#pragma once

#include "matching/AbstractBoardController.h"

namespace Gemvale::Core::Controller {

// Does nothing; it tries out how a controller is saved and loaded with a level.
class TestBoardController : public AbstractBoardController {
public:
    std::vector<Engine::Vector2> coords;
    int testInt = 7;

    BOOST_DESCRIBE_CLASS(TestBoardController, (AbstractBoardController), (coords, testInt), (), ())
};

// Which special tiles come with how many spawned ones.
class ComboTileSpawnTileByNum {
public:
    int numSpawn = 0;
    std::vector<Types::TileType> comboTileSpawnTypeList;

    BOOST_DESCRIBE_CLASS(ComboTileSpawnTileByNum, (), (numSpawn, comboTileSpawnTypeList), (), ())
};

}  // namespace Gemvale::Core::Controller
