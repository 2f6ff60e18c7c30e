#pragma once

#include "board/level/LevelEndHold.h"
#include "content/tiles/QP_DefaultTile.h"
#include "elements/tiles/RescueTile.h"
#include "matching/SpawnTilesBoardControllerBehaviour.h"

// A bottle. Wherever it is destroyed, it flies into the box that is open.
class QP_TileWineBottle : public RescueTile {
public:
    void BoardElementDestroy(bool destroyGO) override;
    void RaiseEventTileMovingStopped() override {}  // it never makes a match by itself

private:
    BOOST_DESCRIBE_CLASS(QP_TileWineBottle, (RescueTile), (), (), ())
};

// A box for bottles, which breaks when it has all that it waits for. Its health is what is still missing.
class QP_TileWineBox : public QP_DefaultTile {
public:
    static constexpr int MAX_BOTTLES = 4;
    static inline Engine::Event<QP_TileWineBox*> OnWineBoxTileDestroyed;

    int initialBottles = 0;  // in it from the beginning

    void EndDestroy() override;

    int RemainingBottles() const { return Health() - flyingBottles; }
    // How many it will wait for, unless it holds some from the beginning.
    void SetBottles(int bottles);
    // Opens it.
    void Activate(int bottles);
    void AddBottle(DefaultTile* bottle, Engine::Action onFinish);

private:
    int BottlesToCome(int bottles) const;
    Engine::Routine TakeBottle();

    int flyingBottles = 0;
    int penddingBottles = 0;  // nobody has promised yet
    LevelEndHold endHold;     // since its last bottle is on its way

    BOOST_DESCRIBE_CLASS(QP_TileWineBox, (QP_DefaultTile), (initialBottles), (), ())
};

// Stands on a box and says how many bottles it can still use.
class QP_SpawnTilesBoxBehaviour : public Controller::SpawnTilesBoardControllerBehaviour {
public:
    int GetMaxInBoardTiles() override;

private:
    BOOST_DESCRIBE_CLASS(QP_SpawnTilesBoxBehaviour, (Controller::SpawnTilesBoardControllerBehaviour), (), (), ())
};
