#pragma once

#include "board/grid/BorderManager.h"
#include "core/UseFramework.h"

// Draws a board's outline behind it, clear until the board is shown.
class QP_BorderManager : public BorderManager {
public:
    Engine::Vector3 borderContainerPositionOffset{0, 0, 2};

    void OnUpdate() override;
    Match3ElementBorder* GetPrefab(Match3BoardPiece* boardPiece, BorderType type, BorderQuadrant quadrant,
                                   bool isInnerPiece) override;

    // Fades the outline and the floors of the cells in or out.
    void EnableBorder(bool enable, float time);
    // The pieces that lie behind whole cells.
    const std::vector<Engine::Ref<Match3ElementBorder>>& ElementBorderList() const { return elementBorderList; }

protected:
    Match3ElementBorder* CreateBorder(Match3BoardPiece* boardPiece, BorderType type, BorderQuadrant quadrant,
                                      bool isInnerPiece);

    Engine::Ref<Engine::SceneObject> borderContainer;
    std::vector<Engine::Ref<Match3ElementBorder>> elementBorderList;
    BoardPieceList cachedBoardPieces;  // once for each piece of outline

private:
    BOOST_DESCRIBE_CLASS(QP_BorderManager, (BorderManager), (borderContainerPositionOffset), (), ())
};

// A piece of outline that stays where its template puts it.
class QP_Match3ElementBorderNoneFilled : public Match3ElementBorder {
public:
    void Init(BorderQuadrant /*quadrant*/, bool /*isInnerBorder*/) override {}

private:
    BOOST_DESCRIBE_CLASS(QP_Match3ElementBorderNoneFilled, (Match3ElementBorder), (), (), ())
};
