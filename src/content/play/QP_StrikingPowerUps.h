#pragma once

#include "core/UseFramework.h"
#include "elements/powerups/DestroyTilePowerUp.h"

// A tool that swings over the tapped tile; its animation says when it strikes.
class QP_StrikingPowerUp : public DestroyTilePowerUp {
public:
    Engine::Ref<Match3BoardPiece> forcedTarget;  // the only cell that a tutorial accepts
    Engine::Action OnFinishCallback;

    void Clean() override;
    void Init() override;
    void Execute(Engine::Action finishCallback) override;
    bool IsValidBoardPiece(Match3BoardPiece* boardPiece) override;

protected:
    virtual bool CanStrike(Match3BoardPiece* boardPiece) { return DestroyTilePowerUp::IsValidBoardPiece(boardPiece); }
    virtual void HandleOnHit() = 0;
    virtual void HandleOnDestroyTile() {}
    void HandleOnFinishHitAnimation();

private:
    BOOST_DESCRIBE_CLASS(QP_StrikingPowerUp, (DestroyTilePowerUp), (), (), ())
};

// The hammer smashes one tile.
class QP_PowerUp_Hammer : public QP_StrikingPowerUp {
protected:
    void HandleOnHit() override;
    void HandleOnDestroyTile() override { DestroySelectedTile(); }

private:
    Engine::Ref<Engine::SceneObject> powerUpHammerEffect;  // of the impact

    BOOST_DESCRIBE_CLASS(QP_PowerUp_Hammer, (QP_StrikingPowerUp), (), (), (powerUpHammerEffect))
};

// Strikes one tile, from which an effect spreads. Nothing falls into the cell until that is over.
class QP_PowerUp_Custom : public QP_StrikingPowerUp {
public:
    void OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer& touch) override;
    void DestroySelectedTile() override;

protected:
    bool CanStrike(Match3BoardPiece* boardPiece) override;
    void HandleOnHit() override;

private:
    // Whether the effect would find anything from there.
    bool IsInReach(Match3BoardPiece* from) const;

    Engine::Ref<Engine::SceneObject> powerUpCrossEffect;
    float delayToSpawnEffect = 0;

    BOOST_DESCRIBE_CLASS(QP_PowerUp_Custom, (QP_StrikingPowerUp), (), (), (powerUpCrossEffect, delayToSpawnEffect))
};
