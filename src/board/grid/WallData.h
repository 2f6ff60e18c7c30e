#pragma once

#include "board/grid/BoardCoordRef.h"
#include "engine/content/Resources.h"

namespace Gemvale::Core::Data {

// A wall on one side of a cell, as the level describes it.
class WallData : public Engine::Record {
public:
    ::BoardCoordRef BoardPieceRef;
    BoardComponent::WallType WallType = BoardComponent::WallType::SOFT;
    BoardElement::LinkType WallDirection = BoardElement::LinkType::Top;
    int Health = 1;

    Engine::Ref<Match3BoardPiece> BoardPiece;
    Engine::Ref<Match3BoardPieceWall> WallInstance;
    Engine::Ref<Match3BoardPiece> ConnectedBoardPiece;  // on its other side

    void Init(BoardData* board);
    // Whether the effect, having reached this cell, hits this wall.
    bool CheckBoundsFor(Match3BoardPiece* piece, AbstractDestroyElementEffect* effect) const;
    static bool PiecesAreAdjacents(BoardCoord theoricalPieceCoord, Match3BoardPiece* piece,
                                   BoardElement::LinkType direction);

    BOOST_DESCRIBE_CLASS(WallData, (Engine::Record), (BoardPieceRef, WallType, WallDirection, Health), (), ())
};

// A kind of wall, and the name of its template.
class WallConfigData {
public:
    BoardComponent::WallType WallType = BoardComponent::WallType::SOFT;
    std::string WallPrefab;

    BOOST_DESCRIBE_CLASS(WallConfigData, (), (WallType, WallPrefab), (), ())
};

// Which template each kind of wall is made from.
class WallsControllerConfiguration : public Engine::Asset {
public:
    std::string WallsPath = "Gemvale/Prefabs/Walls/";
    std::vector<WallConfigData> ConfigData;

    std::string GetPathFor(BoardComponent::WallType wallType) const;  // empty when there is no entry

    BOOST_DESCRIBE_CLASS(WallsControllerConfiguration, (Engine::Asset), (WallsPath, ConfigData), (), ())
};

}  // namespace Gemvale::Core::Data
