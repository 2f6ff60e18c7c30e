/*
 * Keeps the walls of one board as shared WallData, so a caller can go on holding a wall after it
 * has left the list. The queries are const, while the impact methods may shrink WallsData: don't
 * iterate over that list itself while hitting walls.
 */
#pragma once

#include "board/grid/WallData.h"
#include "matching/AbstractBoardController.h"

namespace Gemvale::Core::Controller {

// Owns the walls of its board: tells where they block the way, and has matches and effects break them.
class WallsController : public AbstractBoardController {
public:
    using LinkType = BoardElement::LinkType;

    Engine::Ref<WallsControllerConfiguration> Configuration;
    std::vector<std::shared_ptr<WallData>> WallsData;

    void OnDestroy() override;
    void InitializeController() override;
    virtual void SubscribeEvents();
    virtual void UnsubscribeEvents();

    // With LinkType::Count the cell's walls are hit without asking first for a wall on a certain
    // side.
    void CheckMatchImpact(Match3BoardPiece* sourcePiece, LinkType direction);
    void CheckEffectImpact(Match3BoardPiece* sourcePiece, AbstractDestroyElementEffect* effect);
    bool PieceHasWall(const Match3BoardPiece* piece, LinkType direction) const;
    bool HasBlockerInDirection(const Match3BoardPiece* piece, LinkType direction) const;
    // deepSearch matters only for cells in a straight line, includeDiagonal only for cells at a
    // slant to each other.
    bool HasBlockerBetween(const Match3BoardPiece* pieceA, const Match3BoardPiece* pieceB, bool deepSearch,
                           bool includeDiagonal) const;
    bool HasWallBetweenDeep(const Match3BoardPiece* sourcePiece, const Match3BoardPiece* targetPiece) const;
    std::vector<LinkType> GetWallsForPiece(const Match3BoardPiece* piece) const;
    std::vector<std::shared_ptr<WallData>> GetWallsDataForPiece(const Match3BoardPiece* piece,
                                                                bool includeConnected) const;
    void RemoveWall(const std::shared_ptr<WallData>& wallData);

protected:
    void HandleOnStartBoard(BoardData* board);
    void HandleOnShowBoard(BoardData* board);
    void HandleOnStartGame();
    void HandleOnMatchRuleRaised(MatchRuleBase* rule, const TileList& tiles);
    void BuildWalls(BoardData* board);
    // False means that the wall has no instance, and BuildWalls then drops it from the list.
    bool BuildWall(const std::shared_ptr<WallData>& wall, bool visible);
    void ShowWalls();
    void HitWall(const std::shared_ptr<WallData>& wall);

private:
    Engine::Ref<BoardData> builtAhead;  // whose walls are there before it starts

    BOOST_DESCRIBE_CLASS(WallsController, (AbstractBoardController), (Configuration, WallsData), (), ())
};

}  // namespace Gemvale::Core::Controller
