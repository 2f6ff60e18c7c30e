/*
 * Builds the walls of one board as scene objects, tells whether a wall stands between cells, and
 * breaks walls when matches or effects reach them. The queries read WallsData alone: a wall blocks
 * for as long as it is in that list, whether or not its instance is visible yet. A board's walls
 * are built when it is shown or, failing that, when it starts. Hits from CheckMatchImpact and
 * CheckEffectImpact both end in HitWall, which takes a destroyed wall out through RemoveWall and
 * so opens the way.
 */
#include "matching/WallsController.h"

#include <algorithm>
#include <utility>

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/Match3BoardPieceWall.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "matching/rules/MatchRuleBase.h"
#include "services/AssetPath.h"
#include "services/MonoBehaviorExtensions.h"

namespace Gemvale::Core::Controller {

REGISTER_CLASS(WallsController)

using BoardElement::LinkType;

// The walls themselves.

void WallsController::InitializeController() {
    auto* logic = Match3BoardGameLogic::Existing();
    if (!logic) return;
    logic->OnShowBoard.Add(this, &WallsController::HandleOnShowBoard);
    logic->OnStartBoard.Add(this, &WallsController::HandleOnStartBoard);
    SubscribeEvents();
}

void WallsController::SubscribeEvents() {
    MatchRuleBase::OnMatchRuleRaised.Add(this, &WallsController::HandleOnMatchRuleRaised);
    Match3BoardGameLogic::Instance()->OnStartGame.Add(this, &WallsController::HandleOnStartGame);
}

void WallsController::UnsubscribeEvents() {
    MatchRuleBase::OnMatchRuleRaised.Remove(this, &WallsController::HandleOnMatchRuleRaised);
}

void WallsController::OnDestroy() {
    AbstractBoardController::OnDestroy();
    UnsubscribeEvents();
}

// A later board slides into view with its walls, and they stay when it starts.
void WallsController::HandleOnShowBoard(BoardData* board) {
    // While the logic isn't ready the board is left to HandleOnStartBoard, which builds its walls
    // then.
    if (!Match3BoardGameLogic::Instance()->IsReady()) return;
    BuildWalls(board);
    builtAhead = board;
}

void WallsController::HandleOnStartBoard(BoardData* board) {
    // The mark is taken and cleared in one step. A board that was built ahead is skipped once; if
    // the same board starts again, the mark is null and its walls are built anew.
    if (std::exchange(builtAhead, nullptr) != board) BuildWalls(board);
}

void WallsController::HandleOnStartGame() {
    Match3BoardGameLogic::Instance()->OnStartGame.Remove(this, &WallsController::HandleOnStartGame);
    if (Host()->ActiveInHierarchy())
        MonoBehaviorExtensions::DoAfterSeconds(this, 0, {this, &WallsController::ShowWalls});
}

// Every board's controller hears of every board.
void WallsController::BuildWalls(BoardData* board) {
    if (!board || GetInParents<BoardData>() != board) return;
    const bool visible = Match3BoardGameLogic::Instance()->IsReady();
    for (const auto& wall : WallsData) {
        // BuildWall overwrites WallInstance, so an earlier instance has to go first or it would
        // stay in the scene.
        if (wall->WallInstance) Engine::Destroy(wall->WallInstance->Host());
        wall->Init(board);
    }
    // A wall that can't be built leaves the list, else it would block tiles without being seen.
    std::erase_if(WallsData, [&](const auto& wall) { return !BuildWall(wall, visible); });
}

bool WallsController::BuildWall(const std::shared_ptr<WallData>& wall, bool visible) {
    const std::string path = Configuration ? Configuration->GetPathFor(wall->WallType) : std::string();
    const auto* source = AssetPath::Load<Match3BoardPieceWall>(path);
    if (!source || !wall->BoardPiece) {
        const auto& place = wall->BoardPieceRef;
        Engine::Log::Error("[WallsController] " + std::string(source ? "No cell" : "No template") +
                           " for the wall at row " + std::to_string(place.row) + ", column " +
                           std::to_string(place.col) + ": " + Engine::NameOf(wall->WallType));
        return false;
    }
    wall->WallInstance = Engine::Instantiate(source, Host());
    wall->WallInstance->Host()->SetActive(visible);
    wall->WallInstance->Host()->SetPosition(wall->BoardPiece->Host()->Position());
    wall->WallInstance->Init(wall);
    return true;
}

void WallsController::ShowWalls() {
    for (const auto& wall : WallsData) {
        if (wall->WallInstance) wall->WallInstance->Host()->SetActive(true);
    }
}

// The argument mustn't be a reference into WallsData itself, since the erase moves that list's
// elements. HitWall gets it from a copied list.
void WallsController::RemoveWall(const std::shared_ptr<WallData>& wallData) {
    const Match3BoardPiece* piece = wallData->BoardPiece;
    std::erase(WallsData, wallData);
    // The wall may have stood in the way of new tiles.
    if (piece && piece->tileSpawner) piece->tileSpawner->TryAgain();
}

// What breaks them.

void WallsController::HandleOnMatchRuleRaised(MatchRuleBase* /*rule*/, const TileList& tiles) {
    if (WallsData.empty()) return;
    for (const auto& tile : tiles) {
        // The tile is gone, but still says where it was.
        const DefaultTile* matched = tile.Readable();
        // Count stands for no particular side, so walls on all sides of the tile's cell are
        // considered.
        if (matched) CheckMatchImpact(matched->BoardPiece(), LinkType::Count);
    }
}

void WallsController::CheckMatchImpact(Match3BoardPiece* sourcePiece, LinkType direction) {
    if (direction != LinkType::Count && !PieceHasWall(sourcePiece, direction)) return;
    // Walls that belong to the neighbour but touch this cell count too. The loop runs over a copy,
    // because HitWall may remove walls from WallsData.
    for (const auto& wall : GetWallsDataForPiece(sourcePiece, true)) {
        if (wall->WallInstance && wall->WallInstance->CanDestroyWith(nullptr)) HitWall(wall);
    }
}

void WallsController::CheckEffectImpact(Match3BoardPiece* sourcePiece, AbstractDestroyElementEffect* effect) {
    for (const auto& wall : GetWallsDataForPiece(sourcePiece, false)) {
        if (wall->WallInstance && wall->CheckBoundsFor(sourcePiece, effect)) HitWall(wall);
    }
}

void WallsController::HitWall(const std::shared_ptr<WallData>& wall) {
    wall->WallInstance->Hit({});
    // A wall that outlasts the hit stays in the list and goes on blocking.
    if (wall->WallInstance->IsDestroyed()) RemoveWall(wall);
}

// Where they stand. Tiles ask this in every step of their fall.

bool WallsController::HasBlockerInDirection(const Match3BoardPiece* piece, LinkType direction) const {
    // Looks only at walls recorded on this very cell; PieceHasWall adds the view from the other
    // side.
    return piece && std::any_of(WallsData.begin(), WallsData.end(), [&](const auto& wall) {
               return wall->WallDirection == direction && wall->BoardPiece == piece;
           });
}

bool WallsController::PieceHasWall(const Match3BoardPiece* piece, LinkType direction) const {
    if (!piece || WallsData.empty()) return false;
    switch (direction) {
        case LinkType::Top:
        case LinkType::Right:
        case LinkType::Bottom:
        case LinkType::Left:
            // A wall is recorded on one of its two cells. Say it is at the right of row 2, column
            // 3: asked for the left of column 4, the first test fails, and the second finds it by
            // following the link to column 3 and asking for its right. A null link counts as no
            // wall.
            return HasBlockerInDirection(piece, direction) ||
                   HasBlockerInDirection(piece->GetLink(direction), Match3BoardPiece::InverseDirection(direction));
        case LinkType::TopRight:
            return PieceHasWall(piece, LinkType::Top) || PieceHasWall(piece, LinkType::Right);
        case LinkType::BottomRight:
            return PieceHasWall(piece, LinkType::Bottom) || PieceHasWall(piece, LinkType::Right);
        case LinkType::BottomLeft:
            return PieceHasWall(piece, LinkType::Bottom) || PieceHasWall(piece, LinkType::Left);
        case LinkType::TopLeft:
            return PieceHasWall(piece, LinkType::Top) || PieceHasWall(piece, LinkType::Left);
        case LinkType::Count:
            break;
    }
    return false;
}

bool WallsController::HasBlockerBetween(const Match3BoardPiece* pieceA, const Match3BoardPiece* pieceB, bool deepSearch,
                                        bool includeDiagonal) const {
    if (!pieceA || !pieceB || WallsData.empty()) return false;
    const LinkType way = pieceA->GetDirectionBetween(pieceB);
    if (way == LinkType::Count) return false;
    const LinkType back = Match3BoardPiece::InverseDirection(way);
    // Relies on the order of LinkType, where straight ways have even values and diagonal ones odd.
    const bool isStraight = int(way) % 2 == 0;
    if (isStraight) {
        return PieceHasWall(pieceA, way) || PieceHasWall(pieceB, back) ||
               (deepSearch && HasWallBetweenDeep(pieceA, pieceB));
    }

    const bool isUp = way == LinkType::TopRight || way == LinkType::TopLeft;
    const bool isRight = way == LinkType::TopRight || way == LinkType::BottomRight;
    // There are two ways round a slant. From row 3, column 3 to row 4, column 4 one leads over the
    // cell to the right, past besideA and acrossB, the other over the cell below, past acrossA and
    // besideB. The way is blocked when each route has a wall, and the four pairs below are the
    // combinations that do this. With includeDiagonal, besideB alone is enough.
    const bool besideA = PieceHasWall(pieceA, isRight ? LinkType::Right : LinkType::Left);
    const bool besideB = PieceHasWall(pieceB, isRight ? LinkType::Left : LinkType::Right);
    const bool acrossA = PieceHasWall(pieceA, isUp ? LinkType::Top : LinkType::Bottom);
    const bool acrossB = PieceHasWall(pieceB, isUp ? LinkType::Bottom : LinkType::Top);
    return (acrossA && besideA) || (acrossB && besideB) || (besideA && besideB) || (includeDiagonal && besideB) ||
           (acrossA && acrossB);
}

bool WallsController::HasWallBetweenDeep(const Match3BoardPiece* sourcePiece,
                                         const Match3BoardPiece* targetPiece) const {
    if (!sourcePiece || !targetPiece) return false;
    const LinkType way = sourcePiece->GetDirectionBetween(targetPiece);
    if (way == LinkType::Count || int(way) % 2 != 0) return false;
    for (const Match3BoardPiece* piece = sourcePiece; piece != targetPiece;) {
        // Each step looks back from the cell just reached, and PieceHasWall sees both sides of
        // that border, so the source's own side is covered by the first step. A chain of links
        // that ends before the target counts as free.
        piece = piece->GetLink(way);
        if (!piece) return false;
        if (PieceHasWall(piece, Match3BoardPiece::InverseDirection(way))) return true;
    }
    return false;
}

std::vector<LinkType> WallsController::GetWallsForPiece(const Match3BoardPiece* piece) const {
    std::vector<LinkType> sides;
    for (const auto& wall : GetWallsDataForPiece(piece, false)) sides.push_back(wall->WallDirection);
    return sides;
}

std::vector<std::shared_ptr<WallData>> WallsController::GetWallsDataForPiece(const Match3BoardPiece* piece,
                                                                             bool includeConnected) const {
    std::vector<std::shared_ptr<WallData>> found;
    if (!piece) return found;
    for (const auto& wall : WallsData) {
        if (wall->BoardPiece == piece || (includeConnected && wall->ConnectedBoardPiece == piece))
            found.push_back(wall);
    }
    return found;
}

}  // namespace Gemvale::Core::Controller
