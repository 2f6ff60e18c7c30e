#pragma once

#include "content/tiles/QP_DefaultTile.h"

// Stands in the way until it has been hit as often as it has layers: matches beside it and special tiles hit it.
class QP_LayeredBlockerTile : public QP_DefaultTile {
    BOOST_DESCRIBE_CLASS(QP_LayeredBlockerTile, (QP_DefaultTile), (), (), ())
};

// An ordinary tile under a cover. It can be matched but not moved, and is free after the last hit.
class QP_NormalTileBlockerTile : public QP_DefaultTile {
public:
    TileColorType currentColor = TileColorType::None;  // None: any that the board has
    Engine::Ref<Match3BoardPiece> lockedBp;

    void InitComponent(bool forceInit) override;
    void Hit() override;
    bool CanBeCombined() const override;

private:
    void ChooseColor();

    BOOST_DESCRIBE_CLASS(QP_NormalTileBlockerTile, (QP_DefaultTile), (currentColor, lockedBp), (), ())
};
