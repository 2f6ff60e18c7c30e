#pragma once

#include <map>

#include "board/grid/BoardCoordRef.h"
#include "elements/effects/ObjectiveDestroyerController.h"
#include "matching/AbstractBoardController.h"

namespace Gemvale::Core::Controller {

// A goal that asks for tiles of a kind: any of them.
class TileObjectiveDestroyerRule : public AbstractObjectiveDestroyerRule {
public:
    Types::TileType tileType = Types::TileType::NORMAL;
    bool checkColor = true;
    TileColorType tileColor = TileColorType::None;  // None: any

    bool IsRuleMet(const ElementList& elements) override;
    Match3BoardElement* GetTargetBoardElement(const ElementList& elements) override;

    virtual TileList FilterTiles(const TileList& tiles);
    virtual DefaultTile* GetTargetTile(const TileList& tiles);
    virtual bool IsValidTile(const DefaultTile* tile);

private:
    BOOST_DESCRIBE_CLASS(TileObjectiveDestroyerRule, (AbstractObjectiveDestroyerRule),
                         (tileType, checkColor, tileColor), (), ())
};

// A goal whose tiles have to reach the bottom: what lies below one of them, or below where they come in.
class DropTileObjectiveDestroyerRule : public TileObjectiveDestroyerRule {
public:
    bool IsRuleMet(const ElementList&) override { return true; }
    Match3BoardElement* GetTargetBoardElement(const ElementList& elements) override;

    virtual bool IsValidComboTarget(const ComboTileBase* combo);

protected:
    std::optional<BoardPieceList> spawnersBoardPiece;

private:
    const BoardPieceList& DropSpawners();
    DefaultTile* SelectBottomDropperTarget(Match3BoardPiece* from);
    DefaultTile* SearchBelow(BoardPieceList cells);

    BOOST_DESCRIBE_CLASS(DropTileObjectiveDestroyerRule, (TileObjectiveDestroyerRule), (), (), ())
};

// A goal that asks for cells of a kind. Those under layers count until the last layer has gone.
class BoardPieceObjectiveDestroyerRule : public AbstractObjectiveDestroyerRule {
public:
    BoardPieceType boardPieceType = BoardPieceType::DEFAULT;

    bool IsRuleMet(const ElementList& elements) override;
    Match3BoardElement* GetTargetBoardElement(const ElementList& elements) override;

    virtual bool IsValidBoardPiece(const Match3BoardPiece* boardPiece);
    virtual BoardPieceList FilterBoardPieces(const BoardPieceList& boardPieces);
    virtual Match3BoardPiece* GetTargetBoardPiece(const BoardPieceList& boardPieces);

private:
    BOOST_DESCRIBE_CLASS(BoardPieceObjectiveDestroyerRule, (AbstractObjectiveDestroyerRule), (boardPieceType), (), ())
};

// Tiles that the level's author has picked, those with the lowest number first.
class CustomTilesObjectiveDestroyerRule : public AbstractObjectiveDestroyerRule {
public:
    std::vector<BoardCoordRefPriority> boardCoordsTiles;

    void Init(Controller::ObjectiveDestroyerController* controller) override;
    void Clean() override;
    bool IsRuleMet(const ElementList& elements) override;
    bool IsRuleFinished() override { return targetTilesByPriority.empty(); }
    Match3BoardElement* GetTargetBoardElement(const ElementList& elements) override;

    TileList GetAllTargetTiles() const;  // the most urgent first

protected:
    std::map<int, TileList> targetTilesByPriority;

private:
    void HandleOnAnyElementDestroyed(Match3BoardElement* element);
    TileList TopTilesAmong(const ElementList& elements) const;

    BOOST_DESCRIBE_CLASS(CustomTilesObjectiveDestroyerRule, (AbstractObjectiveDestroyerRule), (boardCoordsTiles), (),
                         ())
};

// The last resort: anything.
class RandomObjectiveDestroyerRule : public AbstractObjectiveDestroyerRule {
public:
    bool IsRuleMet(const ElementList&) override { return true; }
    bool IsRuleFinished() override { return false; }
    Match3BoardElement* GetTargetBoardElement(const ElementList& elements) override;

private:
    BOOST_DESCRIBE_CLASS(RandomObjectiveDestroyerRule, (AbstractObjectiveDestroyerRule), (), (), ())
};

// Stands below a board and hands its picked tiles to the level's ObjectiveDestroyerController when the board's turn
// comes.
class CustomTilesObjectiveDestroyerBoardController : public AbstractBoardController {
public:
    std::vector<BoardCoordRefPriority> boardCoordsTiles;

    void InitializeController() override;

private:
    void HandleOnChangeBoard(BoardData* previous, BoardData* current);

    BOOST_DESCRIBE_CLASS(CustomTilesObjectiveDestroyerBoardController, (AbstractBoardController), (boardCoordsTiles),
                         (), ())
};

}  // namespace Gemvale::Core::Controller
