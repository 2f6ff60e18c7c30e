#pragma once

#include "core/UseFramework.h"
#include "matching/BoardPiecesBoardController.h"

class QP_TileWineBox;

// Opens the board's wine boxes one after the other, and sends the bottles to the open one.
class QP_TileWineBoxController : public BoardPiecesBoardController {
public:
    int bottlesPerBox = 3;

    void OnCreate() override;
    void OnEnable() override;
    void OnDestroy() override;

    QP_TileWineBox* ActiveBox() const { return activeBox; }
    void ActivateNewBox();
    void LoadBoxes();
    bool ShouldSpawnMoreNonWCTiles() const;

private:
    using Boxes = std::vector<Engine::Ref<QP_TileWineBox>>;

    // In the order of its cells, else as one reads.
    Boxes GetBoxesInOrder() const;
    Engine::Routine OpenFirstBox();
    void HandleOnStartBoard(BoardData* board);
    void HandleOnStartElementDestroy(Match3BoardElement* element);
    void HandleOnWineBoxTileDestroyed(QP_TileWineBox* box);
    void Collect(DefaultTile* bottle);

    Engine::Ref<QP_TileWineBox> activeBox;
    std::optional<Boxes> boxesInOrder;  // that are still to open
    int tileCounter = 0;

    BOOST_DESCRIBE_CLASS(QP_TileWineBoxController, (BoardPiecesBoardController), (bottlesPerBox), (), ())
};
