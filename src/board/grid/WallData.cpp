/*
 * Decides which walls an effect hits in a cell it has reached, ties a wall to the cells on both
 * its sides, and finds the template path for a kind of wall. Init looks the two cells up.
 * CheckBoundsFor doesn't depend on them, but on the wall's direction and on the cell and effect
 * passed in. Lines are settled at once; crosses and areas have a rule each, fed with the way from
 * the effect's origin to the cell.
 */
#include "board/grid/WallData.h"

#include <cstdlib>

#include "board/grid/BoardData.h"
#include "board/grid/VZ3Utils.h"
#include "elements/Match3BoardPiece.h"
#include "elements/Match3BoardPieceWall.h"
#include "elements/effects/CrossDestroyElementEffect.h"
#include "elements/effects/LineDestroyElementEffect.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(WallData)
REGISTER_CLASS(WallConfigData)
REGISTER_CLASS(WallsControllerConfiguration)

using BoardElement::LinkType;

namespace {

bool IsUpright(LinkType side) {
    return side == LinkType::Left || side == LinkType::Right;
}

// Meant for diagonals: whatever isn't one of the two top ones becomes Bottom, even Left.
LinkType VerticalPartOf(LinkType diagonal) {
    return diagonal == LinkType::TopLeft || diagonal == LinkType::TopRight ? LinkType::Top : LinkType::Bottom;
}
LinkType HorizontalPartOf(LinkType diagonal) {
    return diagonal == LinkType::TopLeft || diagonal == LinkType::BottomLeft ? LinkType::Left : LinkType::Right;
}

bool CrossHits(LinkType wall, LinkType way, Match3BoardPiece* piece, const CrossDestroyElementEffect& cross) {
    if (way == LinkType::Count) return true;
    // Walls across the way are hit and those alongside it spared: on the way Right, the Left and
    // Right walls are hit.
    if (cross.affectedRatio == 1) return IsUpright(wall) == IsUpright(way);
    if (cross.InInIntersection(piece)) return true;
    // Outside the intersection, a cell in the column loses its flat walls and a cell in the row
    // its upright ones.
    return IsUpright(wall) != cross.ColumnContainsElement(piece);
}

// The walls on the rim of the area that look outward are spared.
bool AreaHits(LinkType wall, LinkType way, Match3BoardPiece* piece, BoardCoord origin, int reach, bool isDirectional) {
    if (way == LinkType::Count) return true;
    const BoardCoord place = piece->BoardPosition();
    const int rows = std::abs(place.row - origin.row);
    const int columns = std::abs(place.col - origin.col);
    if (rows == 0 || columns == 0) {
        // Only the wall that faces the origin is hit: for a cell on the way Right, the Left one.
        if (isDirectional) return wall == Match3BoardPiece::InverseDirection(way);
        // With a reach of 2, one step to the Right each wall is hit, at two steps all but the
        // Right one, and at three steps none.
        return rows + columns < reach || (rows + columns == reach && wall != way);
    }

    if (rows > reach || columns > reach) return false;
    if (rows < reach && columns < reach) return true;
    const LinkType up = VerticalPartOf(way);
    const LinkType aside = HorizontalPartOf(way);
    const bool looksInward =
        wall == Match3BoardPiece::InverseDirection(up) || wall == Match3BoardPiece::InverseDirection(aside);
    // A cell next to the corner follows the corner's rule, if that corner is on the board. With
    // the origin in row 5, column 5, a reach of 3 and the way TopRight, the cell in row 2, column
    // 7 adjoins the corner in column 8, so only its Bottom and Left walls are hit. In column 6 all
    // but the Top one are.
    if (rows == reach) {
        const BoardCoord corner{place.row, origin.col + (aside == LinkType::Right ? reach : -reach)};
        const bool atCorner = columns == reach || WallData::PiecesAreAdjacents(corner, piece, aside);
        return atCorner ? looksInward : wall != up;
    }
    const BoardCoord corner{origin.row + (up == LinkType::Bottom ? reach : -reach), place.col};
    return WallData::PiecesAreAdjacents(corner, piece, up) ? looksInward : wall != aside;
}

}  // namespace

void WallData::Init(BoardData* board) {
    BoardPiece = BoardPieceRef.GetMatch3BoardPiece(board);
    const bool isSide = WallDirection == LinkType::Top || WallDirection == LinkType::Bottom || IsUpright(WallDirection);
    // Only the four straight sides have a cell behind the wall; a diagonal direction leaves this
    // null.
    ConnectedBoardPiece = BoardPiece && isSide ? BoardPiece->GetLink(WallDirection) : nullptr;
}

bool WallData::CheckBoundsFor(Match3BoardPiece* piece, AbstractDestroyElementEffect* effect) const {
    if (!piece || !effect || effect->AreaEffect == 0) return false;
    // A line needs no origin, so it is answered before the origin is looked up.
    if (const auto* line = Engine::As<LineDestroyElementEffect>(effect))
        return IsUpright(WallDirection) == line->destroyRow;
    // An effect that a tile began counts from the tile's cell.
    const Match3BoardPiece* origin = VZ3Utils::GetBoardPiece(effect->BoardElement.Readable());
    if (!origin) return false;
    const LinkType way = origin->GetDirectionBetween(piece);
    if (const auto* cross = Engine::As<CrossDestroyElementEffect>(effect))
        return CrossHits(WallDirection, way, piece, *cross);
    return AreaHits(WallDirection, way, piece, origin->BoardPosition(), effect->AreaEffect, effect->IsDirectional);
}

bool WallData::PiecesAreAdjacents(BoardCoord theoricalPieceCoord, Match3BoardPiece* piece, LinkType direction) {
    const BoardData* board = BoardData::Current();
    if (!board || direction == LinkType::Count) return false;
    const BoardCoord neighbour = piece->BoardPosition() + Match3BoardPiece::linkOffsets[int(direction)];
    return neighbour == theoricalPieceCoord && board->IsValidBoardPosition(neighbour.row, neighbour.col);
}

std::string WallsControllerConfiguration::GetPathFor(BoardComponent::WallType wallType) const {
    for (const WallConfigData& entry : ConfigData) {
        // The first entry of a kind wins. The two texts are joined as they are, so WallsPath must
        // end with its slash.
        if (entry.WallType == wallType) return WallsPath + entry.WallPrefab;
    }
    return {};
}

}  // namespace Gemvale::Core::Data
