#pragma once

#include <memory>

#include "board/level/LevelEndHold.h"
#include "core/UseFramework.h"
#include "elements/tiles/IDropeable.h"
#include "elements/tiles/RescueTile.h"

// An item that has to be brought down. On an exit it leaves the board by itself; only then does it count.
class QP_TileDrop : public RescueTile, public IDropeable {
public:
    bool flyToObjective = true;
    bool checkDropBehaviour = false;  // it has come to an exit

    void BoardElementDestroy(bool destroyGO) override;
    void RaiseEventTileTap() override;
    void RaiseEventTileMovingStopped() override;
    void RaiseOnBoardPieceChanged() override;
    void RaiseEventSwitchSuccess(DefaultTile* neighborTile) override;
    bool HasPendingAction() override;
    bool FliesToObjective() const override { return flyToObjective; }

    bool isDropping() const override { return dropping; }
    void SetIsDropping(bool value) override { dropping = value; }
    Engine::Routine Drop() override;

private:
    void StartDrop();
    Engine::Routine Leave(std::shared_ptr<LevelEndHold> endHold);

    bool dropping = false;

    BOOST_DESCRIBE_CLASS(QP_TileDrop, (RescueTile), (flyToObjective), (), ())
};

// Makes a cell an exit, and shows it.
class QP_DropperBehaviour : public Engine::Component {
public:
    void OnCreate() override;

private:
    void HandleOnTileChanged(Match3BoardPiece* sender, DefaultTile* tile);

    Engine::Ref<Match3BoardPiece> boardPiece;
    Engine::Ref<Engine::SceneObject> goDropTileIndicator;

    BOOST_DESCRIBE_CLASS(QP_DropperBehaviour, (Engine::Component), (), (), ())
};

// Shows that special items can come out of a cell.
class QP_SpawnDropperIndicator : public Engine::Component {
public:
    std::string dropTileIndicatorResourcePath = "Droptile_Indicator";
    Engine::Vector3 dropTileIndicatorLocalPosition{0, 0.5551692f, -2};
    Engine::Ref<Engine::SceneObject> dropTileIndicator;

    void OnCreate() override;

private:
    BOOST_DESCRIBE_CLASS(QP_SpawnDropperIndicator, (Engine::Component),
                         (dropTileIndicatorResourcePath, dropTileIndicatorLocalPosition), (), ())
};
