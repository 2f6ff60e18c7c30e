/*
 * Answers what lies around a cell or a tile, and in which cells a tile would match. Questions
 * about tiles and colours are built on those about cells: links are followed from a cell, the
 * cells found become their tiles, and the tiles become colours. Missing links and empty cells drop
 * out on the way, so a result can be shorter than the shape asked for. GetMatchingBoardPieces
 * relies on that, since too few colours mean an incomplete line. Nothing is kept between calls.
 */
#include "board/grid/VZ3Utils.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/spawning/BoardDataProvider.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "matching/finder/AbstractMatchesFinder.h"

namespace Gemvale::Core::Utils {

using BoardElement::LinkType;

namespace {

// Follows the links in the order given and drops the missing ones, so an index in the result
// doesn't tell the direction. If Left and Right are asked for and there is no left link, the only
// entry is the right one. The cell must not be null.
BoardPieceList LinksOf(const Match3BoardPiece* cell, std::initializer_list<LinkType> links) {
    BoardPieceList found;
    for (const LinkType link : links) {
        if (Match3BoardPiece* neighbour = cell->GetLink(link)) found.push_back(neighbour);
    }
    return found;
}

// Both tests are needed: the size shows that no neighbour was missing, the count that they all
// have the colour. With a count of 2, two reds pass for red, while a single red fails on its size.
bool LinesUp(const VZ3Utils::Colors& neighbours, std::size_t count, TileColorType color) {
    return neighbours.size() == count &&
           std::count(neighbours.begin(), neighbours.end(), color) == std::ptrdiff_t(count);
}

}  // namespace

// Around a cell.

BoardPieceList VZ3Utils::Get2x2SquareNeighborsBoardPieces(Match3BoardPiece* boardPiece, TileCornerDirection corner) {
    // The order runs clockwise, so the diagonal neighbour comes second if no link is missing. A
    // corner of None gives an empty list.
    switch (corner) {
        case TileCornerDirection::TopLeft:
            return LinksOf(boardPiece, {LinkType::Left, LinkType::TopLeft, LinkType::Top});
        case TileCornerDirection::TopRight:
            return LinksOf(boardPiece, {LinkType::Top, LinkType::TopRight, LinkType::Right});
        case TileCornerDirection::BottomRight:
            return LinksOf(boardPiece, {LinkType::Right, LinkType::BottomRight, LinkType::Bottom});
        case TileCornerDirection::BottomLeft:
            return LinksOf(boardPiece, {LinkType::Bottom, LinkType::BottomLeft, LinkType::Left});
        case TileCornerDirection::None:
            break;
    }
    return {};
}

// The same corner without its diagonal: TopLeft gives Left and Top.
BoardPieceList VZ3Utils::Get2x2DirectionalNeighborsBoardPieces(Match3BoardPiece* boardPiece,
                                                               TileCornerDirection corner) {
    switch (corner) {
        case TileCornerDirection::TopLeft:
            return LinksOf(boardPiece, {LinkType::Left, LinkType::Top});
        case TileCornerDirection::TopRight:
            return LinksOf(boardPiece, {LinkType::Top, LinkType::Right});
        case TileCornerDirection::BottomRight:
            return LinksOf(boardPiece, {LinkType::Right, LinkType::Bottom});
        case TileCornerDirection::BottomLeft:
            return LinksOf(boardPiece, {LinkType::Bottom, LinkType::Left});
        case TileCornerDirection::None:
            break;
    }
    return {};
}

BoardPieceList VZ3Utils::Get3x3SquareNeighborsBoardPieces(Match3BoardPiece* boardPiece) {
    return LinksOf(boardPiece, {LinkType::Left, LinkType::TopLeft, LinkType::Top, LinkType::TopRight, LinkType::Right,
                                LinkType::BottomRight, LinkType::Bottom, LinkType::BottomLeft});
}

BoardPieceList VZ3Utils::Get3x3DirectionalNeighborsBoardPieces(Match3BoardPiece* boardPiece,
                                                               DirectionalDiection direction) {
    switch (direction) {
        case DirectionalDiection::Horizontal:
            return LinksOf(boardPiece, {LinkType::Left, LinkType::Right});
        case DirectionalDiection::Vertical:
            return LinksOf(boardPiece, {LinkType::Top, LinkType::Bottom});
        case DirectionalDiection::None:
            break;
    }
    // None sets no limit here and gives all four straight neighbours, unlike a corner of None,
    // which gives nothing.
    return LinksOf(boardPiece, {LinkType::Left, LinkType::Top, LinkType::Right, LinkType::Bottom});
}

// Takes each link from the cell just reached and ends at the first missing one. Asked for 3 cells
// where only 2 lie that way, it returns those 2, nearest first. A number of zero or less gives an
// empty list.
BoardPieceList VZ3Utils::GetNextBoardPiecesInDirection(Match3BoardPiece* boardPiece, TileMoveDirection direction,
                                                       int boardPiecesNumber) {
    BoardPieceList found;
    for (int i = 0; i < boardPiecesNumber; i++) {
        // The parameter itself walks along and is stored only after a step, so the result begins
        // with the neighbour and not with the starting cell.
        boardPiece = boardPiece->GetLink(Match3BoardPiece::DirectionToLink(direction));
        if (!boardPiece) break;
        found.push_back(boardPiece);
    }
    return found;
}

// Around a tile.

TileList VZ3Utils::Get2x2SquareNeighborsTiles(DefaultTile* tile, TileCornerDirection corner) {
    // The tile has to lie on a cell, because the links are read from that cell. The same holds for
    // the other questions about tiles below.
    return GetTilesFromBoardPieces(Get2x2SquareNeighborsBoardPieces(tile->BoardPiece(), corner));
}
TileList VZ3Utils::Get2x2DirectionalNeighborsTiles(DefaultTile* tile, TileCornerDirection corner) {
    return GetTilesFromBoardPieces(Get2x2DirectionalNeighborsBoardPieces(tile->BoardPiece(), corner));
}
TileList VZ3Utils::Get3x3SquareNeighborsTiles(DefaultTile* tile) {
    return GetTilesFromBoardPieces(Get3x3SquareNeighborsBoardPieces(tile->BoardPiece()));
}
TileList VZ3Utils::Get3x3DirectionalNeighborsTiles(DefaultTile* tile, DirectionalDiection direction) {
    return GetTilesFromBoardPieces(Get3x3DirectionalNeighborsBoardPieces(tile->BoardPiece(), direction));
}
TileList VZ3Utils::GetNextTilesInDirection(DefaultTile* tile, TileMoveDirection direction, int boardPiecesNumber) {
    return GetTilesFromBoardPieces(GetNextBoardPiecesInDirection(tile->BoardPiece(), direction, boardPiecesNumber));
}

// Repeats must stay, since GetMatchingBoardPieces wants three entries from a corner. Without them
// three reds would shrink to one and fail in LinesUp.
VZ3Utils::Colors VZ3Utils::Get2x2SquareNeighborsColors(DefaultTile* tile, TileCornerDirection corner) {
    return GetTilesColorsFromTiles(Get2x2SquareNeighborsTiles(tile, corner), true);
}
VZ3Utils::Colors VZ3Utils::Get2x2DirectionalNeighborsColors(DefaultTile* tile, TileCornerDirection corner) {
    return GetTilesColorsFromTiles(Get2x2DirectionalNeighborsTiles(tile, corner), false);
}
VZ3Utils::Colors VZ3Utils::Get3x3SquareNeighborsColors(DefaultTile* tile) {
    return GetTilesColorsFromTiles(Get3x3SquareNeighborsTiles(tile), false);
}
// Counting neighbours of a colour needs the repeats; asking which colours are near does not.
VZ3Utils::Colors VZ3Utils::Get3x3DirectionalNeighborsColors(DefaultTile* tile, DirectionalDiection direction,
                                                            bool allowRepeated) {
    return GetTilesColorsFromTiles(Get3x3DirectionalNeighborsTiles(tile, direction), allowRepeated);
}
// Two reds in a row have to stay two entries, or no line could reach the count of 2.
VZ3Utils::Colors VZ3Utils::GetNextColorsInDirection(DefaultTile* tile, TileMoveDirection direction,
                                                    int boardPiecesNumber) {
    return GetTilesColorsFromTiles(GetNextTilesInDirection(tile, direction, boardPiecesNumber), true);
}

// From one to the other.

TileList VZ3Utils::GetTilesFromBoardPieces(const BoardPieceList& boardPieces) {
    TileList tiles;
    for (const auto& cell : boardPieces) {
        // An empty cell is skipped, which is the second point, after the missing links, where a
        // line can become too short to match.
        if (DefaultTile* tile = cell ? cell->Tile() : nullptr) tiles.push_back(tile);
    }
    return tiles;
}

BoardPieceList VZ3Utils::GetBoardPiecesFromTiles(const TileList& tiles) {
    BoardPieceList cells;
    for (const auto& tile : tiles) {
        // A tile that lies on no cell is left out, so positions in the two lists may differ.
        if (Match3BoardPiece* cell = tile ? tile->BoardPiece() : nullptr) cells.push_back(cell);
    }
    return cells;
}

// Reads the tiles unchecked, so the list must hold no null; GetTilesFromBoardPieces makes such
// lists. Without repeats the first of each colour keeps its place: red, blue, red becomes red,
// blue.
VZ3Utils::Colors VZ3Utils::GetTilesColorsFromTiles(const TileList& tiles, bool allowRepeated) {
    Colors colors;
    for (const auto& tile : tiles) {
        const TileColorType color = tile->TileColor();
        if (allowRepeated || std::find(colors.begin(), colors.end(), color) == colors.end()) colors.push_back(color);
    }
    return colors;
}

// Takes either kind of element: a cell answers with the tile on it, a tile with itself. Null gives
// null.
DefaultTile* VZ3Utils::GetTile(Match3BoardElement* element) {
    if (!element) return nullptr;
    if (auto* cell = Engine::As<Match3BoardPiece>(element)) return cell->Tile();
    return Engine::As<DefaultTile>(element);
}

// The counterpart of GetTile: a tile answers with its cell, a cell with itself.
Match3BoardPiece* VZ3Utils::GetBoardPiece(Match3BoardElement* element) {
    if (!element) return nullptr;
    if (auto* tile = Engine::As<DefaultTile>(element)) return tile->BoardPiece();
    return Engine::As<Match3BoardPiece>(element);
}

// Nulls are kept, so entry i still belongs to element i. Such a list must be filtered before it
// goes to GetTilesColorsFromTiles.
TileList VZ3Utils::GetTiles(const ElementList& elements) {
    TileList tiles;
    for (const auto& element : elements) tiles.push_back(GetTile(element));
    return tiles;
}

BoardPieceList VZ3Utils::GetBoardPieces(const ElementList& elements) {
    BoardPieceList cells;
    for (const auto& element : elements) cells.push_back(GetBoardPiece(element));
    return cells;
}

// What would match.

VZ3Utils::Colors VZ3Utils::GetAvailableColors() {
    // The board is reached through the matches finder. If the finder, its board or the provider is
    // missing, the result is an empty list, but the game logic itself must exist.
    const auto& finder = Match3BoardGameLogic::Instance()->MatchesFinder;
    const BoardData* board = finder ? finder->Board() : nullptr;
    Colors colors = board && board->Provider() ? board->Provider()->GetColorsWithProbabilityInBoard() : Colors();
    // With None removed, a random pick from a list that isn't empty gives a real colour.
    std::erase(colors, TileColorType::None);
    return colors;
}

// Tries each cell as if the tile lay there; the colour of the tile that is there now plays no
// part. A cell is listed once for each test it passes. With two reds on its left and two on its
// right, a red tile passes both walks and the horizontal pair, so that cell appears three times.
BoardPieceList VZ3Utils::GetMatchingBoardPieces(DefaultTile* tile, const BoardPieceList& boardPieces) {
    const TileColorType color = tile->TileColor();
    BoardPieceList matching;
    for (const auto& cell : boardPieces) {
        DefaultTile* there = cell ? cell->Tile() : nullptr;
        // The neighbours are asked of the tile in the cell, so an empty cell can't be tested.
        if (!there) continue;
        const auto test = [&](const Colors& neighbours, std::size_t count) {
            if (LinesUp(neighbours, count, color)) matching.push_back(cell);
        };
        // Covers lines with the tile at one end. The cast from a number needs the directions to
        // run from 0 up to Count without a gap.
        for (int direction = 0; direction < int(TileMoveDirection::Count); direction++) {
            test(GetNextColorsInDirection(there, TileMoveDirection(direction), 2), 2);
        }
        // Here the tile would be the middle one of three, which the walks in a single direction
        // miss.
        test(Get3x3DirectionalNeighborsColors(there, DirectionalDiection::Horizontal, true), 2);
        test(Get3x3DirectionalNeighborsColors(there, DirectionalDiection::Vertical, true), 2);
        for (const auto corner : {TileCornerDirection::TopLeft, TileCornerDirection::TopRight,
                                  TileCornerDirection::BottomRight, TileCornerDirection::BottomLeft}) {
            // Three neighbours round a corner and the cell itself make a square of four.
            test(Get2x2SquareNeighborsColors(there, corner), 3);
        }
    }
    return matching;
}

void VZ3Utils::LogBoardPieces(const std::string& title, const BoardPieceList& boardPieces) {
    Debug::Log(title);
    for (const auto& cell : boardPieces) Debug::Log("Board piece = ", cell);
}

// Needs a list without nulls, as each tile is read; LogBoardPieces only hands the pointer on.
void VZ3Utils::LogTiles(const std::string& title, const TileList& tiles) {
    Debug::Log(title);
    for (const auto& tile : tiles) {
        Debug::Log("Tile Color = ", tile->TileColor(), ". In Board piece = ", tile->BoardPiece());
    }
}

}  // namespace Gemvale::Core::Utils
