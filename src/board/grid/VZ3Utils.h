#pragma once

#include "core/Framework.h"
#include "engine/system/Random.h"

// Questions about what lies around a cell or a tile. Neighbours are links: they reach over holes that tiles fall
// through, and what is missing is left out.
namespace Gemvale::Core::Utils::VZ3Utils {

using Colors = std::vector<TileColorType>;

BoardPieceList Get2x2SquareNeighborsBoardPieces(Match3BoardPiece* boardPiece, TileCornerDirection corner);
BoardPieceList Get2x2DirectionalNeighborsBoardPieces(Match3BoardPiece* boardPiece, TileCornerDirection corner);
BoardPieceList Get3x3SquareNeighborsBoardPieces(Match3BoardPiece* boardPiece);
BoardPieceList Get3x3DirectionalNeighborsBoardPieces(Match3BoardPiece* boardPiece, DirectionalDiection direction);
BoardPieceList GetNextBoardPiecesInDirection(Match3BoardPiece* boardPiece, TileMoveDirection direction,
                                             int boardPiecesNumber);

TileList Get2x2SquareNeighborsTiles(DefaultTile* tile, TileCornerDirection corner);
TileList Get2x2DirectionalNeighborsTiles(DefaultTile* tile, TileCornerDirection corner);
TileList Get3x3SquareNeighborsTiles(DefaultTile* tile);
TileList Get3x3DirectionalNeighborsTiles(DefaultTile* tile, DirectionalDiection direction);
TileList GetNextTilesInDirection(DefaultTile* tile, TileMoveDirection direction, int boardPiecesNumber);

Colors Get2x2SquareNeighborsColors(DefaultTile* tile, TileCornerDirection corner);       // repeats kept
Colors Get2x2DirectionalNeighborsColors(DefaultTile* tile, TileCornerDirection corner);  // each once
Colors Get3x3SquareNeighborsColors(DefaultTile* tile);                                   // each once
Colors Get3x3DirectionalNeighborsColors(DefaultTile* tile, DirectionalDiection direction, bool allowRepeated);
Colors GetNextColorsInDirection(DefaultTile* tile, TileMoveDirection direction, int boardPiecesNumber);  // repeats kept

TileList GetTilesFromBoardPieces(const BoardPieceList& boardPieces);
BoardPieceList GetBoardPiecesFromTiles(const TileList& tiles);
Colors GetTilesColorsFromTiles(const TileList& tiles, bool allowRepeated);
DefaultTile* GetTile(Match3BoardElement* element);
Match3BoardPiece* GetBoardPiece(Match3BoardElement* element);
// One entry for each element, none where there is none.
TileList GetTiles(const ElementList& elements);
BoardPieceList GetBoardPieces(const ElementList& elements);

Colors GetAvailableColors();
// The cells where a tile of this colour would line up with the neighbours.
BoardPieceList GetMatchingBoardPieces(DefaultTile* tile, const BoardPieceList& boardPieces);

// None for an empty list.
template <class T>
T GetRandomElement(const std::vector<T>& elements) {
    return elements.empty() ? T() : elements[Engine::Random::Int(0, int(elements.size()))];
}

void LogBoardPieces(const std::string& title, const BoardPieceList& boardPieces);
void LogTiles(const std::string& title, const TileList& tiles);

}  // namespace Gemvale::Core::Utils::VZ3Utils
