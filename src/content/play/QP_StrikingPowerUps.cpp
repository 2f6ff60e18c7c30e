#include "content/play/QP_StrikingPowerUps.h"

#include "board/grid/BoardData.h"
#include "content/play/PowerUpHammerAnimationEvents.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "engine/objects/Routine.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(PowerUpHammerAnimationEvents)
REGISTER_CLASS(QP_StrikingPowerUp)
REGISTER_CLASS(QP_PowerUp_Hammer)
REGISTER_CLASS(QP_PowerUp_Custom)

using Blow = PowerUpHammerAnimationEvents;

void QP_StrikingPowerUp::Init() {
    DestroyTilePowerUp::Init();
    if (viewGO) viewGO->SetActive(false);
    Blow::OnPowerUpHammerEventHit.Add(this, &QP_StrikingPowerUp::HandleOnHit);
    Blow::OnPowerUpHammerEventDestroyTile.Add(this, &QP_StrikingPowerUp::HandleOnDestroyTile);
    Blow::OnPowerUpHammerEventFinishHitAnimation.Add(this, &QP_StrikingPowerUp::HandleOnFinishHitAnimation);
}

void QP_StrikingPowerUp::Clean() {
    Blow::OnPowerUpHammerEventHit.Remove(this, &QP_StrikingPowerUp::HandleOnHit);
    Blow::OnPowerUpHammerEventDestroyTile.Remove(this, &QP_StrikingPowerUp::HandleOnDestroyTile);
    Blow::OnPowerUpHammerEventFinishHitAnimation.Remove(this, &QP_StrikingPowerUp::HandleOnFinishHitAnimation);
    DestroyTilePowerUp::Clean();
}

void QP_StrikingPowerUp::Execute(Engine::Action finishCallback) {
    OnFinishCallback = std::move(finishCallback);
    if (!viewGO) {
        DestroySelectedTile();
        HandleOnFinishHitAnimation();
        return;
    }
    SoundManager::Play(SoundEvents::POWER_UP_HAMMER);
    Engine::Vector3 place = tileToDestroy->Host()->Position();
    place.z = viewGO->Position().z;
    viewGO->SetPosition(place);
    // It swings from the side where there is more room.
    const auto* board = tileToDestroy->BoardPiece() ? tileToDestroy->BoardPiece()->Board() : nullptr;
    const bool isOnTheRight = board && tileToDestroy->BoardPiece()->BoardCoord().col * 2 >= board->NumColumns();
    viewGO->SetLocalScale({isOnTheRight ? -1 : 1, 1, 1});
    viewGO->SetActive(true);
}

void QP_StrikingPowerUp::HandleOnFinishHitAnimation() {
    if (!viewGO) Engine::Log::Error("[" + Class().shortName + "] ViewGO NULL");
    OnFinishCallback();
}

// Refused here already, or the tap would count as the player's choice and the right cell could not be tapped any more.
bool QP_StrikingPowerUp::IsValidBoardPiece(Match3BoardPiece* boardPiece) {
    return (!forcedTarget || forcedTarget == boardPiece) && DestroyTilePowerUp::IsValidBoardPiece(boardPiece);
}

void QP_StrikingPowerUp::OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer& touch) {
    if (forcedTarget && forcedTarget != boardPiece) return;
    DestroyTilePowerUp::OnNewBoardPieceSelected(boardPiece, touch);
}

void QP_PowerUp_Hammer::HandleOnHit() {
    if (!tileToDestroy || !powerUpHammerEffect) return;
    Engine::Instantiate(powerUpHammerEffect, tileToDestroy->Host()->Position(), Engine::Quaternion(1, 0, 0, 0));
}

bool QP_PowerUp_Custom::IsValidBoardPiece(Match3BoardPiece* boardPiece) {
    return boardPiece && (!forcedTarget || forcedTarget == boardPiece) && !boardPiece->IsEmpty() && boardPiece->Tile();
}

void QP_PowerUp_Custom::OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer&) {
    if (forcedTarget && forcedTarget != boardPiece) return;
    tileToDestroy = boardPiece->Tile();
    const bool canBeStruck = tileToDestroy && !tileToDestroy->IsMoving() && !tileToDestroy->IsDestroying();
    selectedBoardPiece = canBeStruck ? boardPiece : nullptr;  // else the player taps again
    if (canBeStruck) Use({this, &QP_PowerUp_Custom::HandleFinishUsePowerUp});
}

void QP_PowerUp_Custom::DestroySelectedTile() {
    if (tileToDestroy && tileToDestroy->IsDestructible() && !tileToDestroy->IsDestroying()) {
        tileToDestroy->Destroy(this, true, true);
    }
}

void QP_PowerUp_Custom::HandleOnHit() {
    if (!tileToDestroy) return;
    const Engine::Ref<Match3BoardPiece> cell = tileToDestroy->BoardPiece();
    const Engine::Vector3 place = tileToDestroy->Host()->Position();
    if (powerUpCrossEffect) cell->SetAllowTileFalling(false);
    DestroySelectedTile();
    if (!powerUpCrossEffect) return;
    // The cell's own business: the tool may be put away before.
    Engine::After(cell, delayToSpawnEffect, [cell, place, source = powerUpCrossEffect] {
        auto* effect = Engine::Instantiate(source)->Get<AbstractDestroyElementEffect>();
        if (!effect) {
            cell->SetAllowTileFalling(true);
            return;
        }
        effect->Host()->SetActive(true);
        effect->Host()->SetPosition(place);
        effect->Init({});
        effect->Execute(cell, [cell](AbstractDestroyElementEffect*) {
            if (cell) cell->SetAllowTileFalling(true);
        });
    });
}
