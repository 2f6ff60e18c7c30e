/*
 * Builds a board's outline by treating a cell as four quarters and choosing pieces for each from
 * the three neighbours at that corner. CalculateBorder sends the quarters through
 * GetPrefabFromBorderSet, which tells apart empty cells, filled ones in the limit and other filled
 * ones. GetPrefab then copies the matching template and lets Match3ElementBorder::Init move it
 * into place. BorderManager::Init comes first, as the pieces are put under the object it makes.
 * Nothing here removes pieces, so a second pass over a cell would add them again.
 */
#include "board/grid/BorderManager.h"

#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "board/grid/Match3BoardRenderer.h"
#include "core/Debug.h"
#include "elements/Match3BoardPiece.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(Match3ElementBorder)
REGISTER_CLASS(BorderManager)

using Engine::Vector3;

namespace {

bool IsTop(BorderQuadrant quadrant) {
    return quadrant == BorderQuadrant::TopLeft || quadrant == BorderQuadrant::TopRight;
}
bool IsLeft(BorderQuadrant quadrant) {
    return quadrant == BorderQuadrant::TopLeft || quadrant == BorderQuadrant::BottomLeft;
}

bool IsFilled(const Match3BoardPiece* cell) {
    return cell && !cell->IsEmpty();
}

BorderType CornerOf(BorderQuadrant quadrant) {
    if (IsTop(quadrant)) return IsLeft(quadrant) ? BorderType::Corner_TopLeft : BorderType::Corner_TopRight;
    return IsLeft(quadrant) ? BorderType::Corner_BottomLeft : BorderType::Corner_BottomRight;
}

BorderType InverseCornerOf(BorderQuadrant quadrant) {
    if (IsTop(quadrant))
        return IsLeft(quadrant) ? BorderType::Inverse_Corner_TopLeft : BorderType::Inverse_Corner_TopRight;
    return IsLeft(quadrant) ? BorderType::Inverse_Corner_BottomLeft : BorderType::Inverse_Corner_BottomRight;
}

BorderQuadrant OppositeOf(BorderQuadrant quadrant) {
    // Relies on the quadrants being numbered so that opposites add up to 3, such as 0 with 3 and 1
    // with 2.
    return BorderQuadrant(3 - int(quadrant));
}

// From the middle of a missing cell beyond the edge to its side on which a piece of this kind lies, in half cells.
Vector3 OuterShift(BorderType type) {
    switch (type) {
        case BorderType::Line_Left:
            return {1, 0, 0};
        case BorderType::Line_Top:
            return {0, -1, 0};
        case BorderType::Line_Right:
            return {-1, 0, 0};
        case BorderType::Line_Bottom:
            return {0, 1, 0};
        case BorderType::Corner_TopLeft:
        case BorderType::Inverse_Corner_TopLeft:
            return {1, -1, 0};
        case BorderType::Corner_TopRight:
        case BorderType::Inverse_Corner_TopRight:
            return {-1, -1, 0};
        case BorderType::Corner_BottomRight:
        case BorderType::Inverse_Corner_BottomRight:
            return {-1, 1, 0};
        case BorderType::Corner_BottomLeft:
        case BorderType::Inverse_Corner_BottomLeft:
            return {1, 1, 0};
        default:
            return Engine::Zero;
    }
}

}  // namespace

Match3BoardPiece* Match3ElementBorder::BoardPiece() const {
    return boardPiece;
}
void Match3ElementBorder::SetBoardPiece(Match3BoardPiece* value) {
    boardPiece = value;
}

void Match3ElementBorder::Init(BorderQuadrant quadrant, bool isInnerBorder) {
    const Match3BoardRenderer* renderer = boardPiece->Board()->BoardRenderer();
    // The piece needs its cell, the cell its board and the board a renderer, whose tile distances
    // turn shares of a cell into lengths.
    const Vector3 cell{renderer->horizontalTileDistance, renderer->verticalTileDistance, 0};
    Vector3 shift = Engine::Zero;
    // Y points up, so the top quarters get +0.25. An inner piece ends up in the middle of its own
    // quarter.
    if (quadrant < BorderQuadrant::Count)
        shift = Vector3(IsLeft(quadrant) ? -0.25f : 0.25f, IsTop(quadrant) ? 0.25f : -0.25f, 0);
    // The start is the filled cell, so this carries the piece over the edge into the missing one.
    // Line_Right for the top left quarter gives x = -0.25 - 0.5 = -0.75: with the missing cell's
    // centre at -1, that is the side next to the filled cell.
    if (!isInnerBorder) shift += OuterShift(match3BorderType) * 0.5f;
    // Added to the present position, so a second call would move the piece twice.
    Host()->SetPosition(Host()->Position() + shift * cell);
}

BoardData* BorderManager::Board() const {
    if (!boardData) boardData = Get<BoardData>();
    return boardData;
}
void BorderManager::SetBoard(BoardData* value) {
    boardData = value;
}

void BorderManager::Init() {
    borderParent = Engine::NewObject("Borders");
    borderParent->SetParent(Host());
}

void BorderManager::CalculateBorder(Match3BoardPiece* boardPiece) {
    // Once found it is kept; a set given to the board later isn't noticed.
    if (!borderSet) borderSet = Board()->BorderSet();
    if (!boardPiece) return;
    const bool isInnerPiece = IsInnerPiece(boardPiece);
    for (int quadrant = 0; quadrant < int(BorderQuadrant::Count); quadrant++) {
        GetPrefabFromBorderSet(boardPiece, BorderQuadrant(quadrant), isInnerPiece);
    }
}

bool BorderManager::IsInnerPiece(Match3BoardPiece* boarPiece) {
    // An empty cell counts as inner even in the limit, since it draws its own outline through
    // InstantiateInnerBorderType.
    return !boarPiece->InInLimit() || boarPiece->IsEmpty();
}

BorderManager::Neighbours BorderManager::GetNeighbours(const Match3BoardPiece* boardPiece, BorderQuadrant quadrant) {
    const BoardData* board = boardPiece->Board();
    const BoardCoord place = boardPiece->BoardPosition();
    const int row = place.row + (IsTop(quadrant) ? -1 : 1);
    const int column = place.col + (IsLeft(quadrant) ? -1 : 1);
    // At isn't bound by bottomRow, so cells further down count as neighbours too.
    return {board->At(row, place.col), board->At(place.row, column), board->At(row, column)};
}

void BorderManager::GetPrefabFromBorderSet(Match3BoardPiece* boardPiece, BorderQuadrant quadrant, bool isInnerPiece) {
    const auto [vertical, horizontal, diagonal] = GetNeighbours(boardPiece, quadrant);
    if (!isInnerPiece) {
        InstantiateOutterBordersType(boardPiece, quadrant, vertical, horizontal, diagonal);
    } else if (boardPiece->IsEmpty()) {
        InstantiateInnerBorderType(boardPiece, quadrant, vertical, horizontal, diagonal);
    } else {
        GetPrefab(boardPiece, BorderType::None_Filled, quadrant, true);
    }
}

void BorderManager::InstantiateInnerBorderType(Match3BoardPiece* boardPiece, BorderQuadrant quadrant,
                                               Match3BoardPiece* vertical, Match3BoardPiece* horizontal,
                                               Match3BoardPiece* diagonal) {
    BorderType type = BorderType::None_Empty;
    // Both sides are asked before either one alone. In the top left quarter, filled cells to the
    // left and above give Corner_TopLeft, the left one alone Line_Left, the upper one alone
    // Line_Top, and only the diagonal one Inverse_Corner_TopLeft.
    if (IsFilled(horizontal) && IsFilled(vertical)) {
        type = CornerOf(quadrant);
    } else if (IsFilled(horizontal)) {
        type = IsLeft(quadrant) ? BorderType::Line_Left : BorderType::Line_Right;
    } else if (IsFilled(vertical)) {
        type = IsTop(quadrant) ? BorderType::Line_Top : BorderType::Line_Bottom;
    } else if (IsFilled(diagonal)) {
        type = InverseCornerOf(quadrant);
    }
    GetPrefab(boardPiece, type, quadrant, true);
}

void BorderManager::InstantiateOutterBordersType(Match3BoardPiece* boardPiece, BorderQuadrant quadrant,
                                                 Match3BoardPiece* vertical, Match3BoardPiece* horizontal,
                                                 Match3BoardPiece* diagonal) {
    // Below, only missing cells matter for the lines, as an empty one on the board draws its own.
    // A filled cell in the grid's top left corner gets four pieces for its top left quarter:
    // None_Filled, Line_Bottom above, Line_Right to the left and Inverse_Corner_BottomRight
    // diagonally.
    GetPrefab(boardPiece, BorderType::None_Filled, quadrant, true);
    // What lies outside is drawn as the missing cells there would draw it.
    if (!vertical) {
        GetPrefab(boardPiece, IsTop(quadrant) ? BorderType::Line_Bottom : BorderType::Line_Top, quadrant, false);
    }
    if (!horizontal) {
        GetPrefab(boardPiece, IsLeft(quadrant) ? BorderType::Line_Right : BorderType::Line_Left, quadrant, false);
    }
    // With a filled cell on either side the outline runs straight on, so no corner is drawn.
    if (!diagonal && !IsFilled(horizontal) && !IsFilled(vertical)) {
        GetPrefab(boardPiece, InverseCornerOf(OppositeOf(quadrant)), quadrant, false);
    }
}

Match3ElementBorder* BorderManager::GetPrefab(Match3BoardPiece* boardPiece, BorderType type, BorderQuadrant quadrant,
                                              bool isInnerPiece) {
    if (!borderSet) {
        Debug::LogWarning("You must provide a BorderSet or disable 'Enable Border Manager' check from Config Level");
        return nullptr;
    }
    // The first template of the type is used. A type without one adds no piece and gives nullptr.
    for (const Match3ElementBorder* source : borderSet->GetAllPrefabs<Match3ElementBorder>()) {
        if (source->match3BorderType != type) continue;
        auto* piece = Engine::Instantiate(source, borderParent);
        piece->SetBoardPiece(boardPiece);
        piece->Host()->SetPosition(boardPiece->Host()->Position());
        piece->Host()->SetName(Engine::NameOf(type));
        piece->Init(quadrant, isInnerPiece);
        return piece;
    }
    return nullptr;
}

}  // namespace Gemvale::Core::Data
