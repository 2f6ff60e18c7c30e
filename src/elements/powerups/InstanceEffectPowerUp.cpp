/*
 * Uses a power-up by placing a destroy effect on the tapped cell. The tap starts Use, the view
 * plays, and its callback leads to InstanceEffect, which fetches the effect from the board's
 * provider, sets it up and runs it; the end of the effect then calls the finish callback. The
 * colour variant puts one more step between placing and running.
 */
#include "elements/powerups/InstanceEffectPowerUp.h"

#include "board/grid/BoardData.h"
#include "board/spawning/BoardDataProvider.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "elements/powerups/PowerUpsController.h"
#include "engine/register/Register.h"
#include "matching/ControllerManager.h"
#include "services/AssetPath.h"

namespace Gemvale::Core::PowerUps {

REGISTER_CLASS(InstanceEffectPowerUp)
REGISTER_CLASS(DestroyColorEffectPowerUp)

// The effect waits until the view has been seen.
void InstanceEffectPowerUp::Use(Engine::Action finishCallback) {
    // The caller's callback is not given to the view but kept for the effect, so the power-up
    // finishes when the effect does.
    AbstractTouchablePowerUp::Use({this, [this, finishCallback] { InstanceEffect(finishCallback); }});
}

void InstanceEffectPowerUp::OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer& touchInfo) {
    AbstractTouchablePowerUp::OnNewBoardPieceSelected(boardPiece, touchInfo);
    if (CanBeHit(boardPiece->Tile())) {
        Use({this, &InstanceEffectPowerUp::HandleFinishUsePowerUp});
    } else {
        // Cleared so that the next tap is not ignored.
        selectedBoardPiece = nullptr;
    }
}

void InstanceEffectPowerUp::InstanceEffect(Engine::Action finishCallback) {
    if (AbstractDestroyElementEffect* newEffect = PlaceEffect()) SetOff(newEffect, std::move(finishCallback));
}

AbstractDestroyElementEffect* InstanceEffectPowerUp::PlaceEffect() {
    effectInstance = AssetPath::Load<AbstractDestroyElementEffect>(effect);
    const BoardData* board = BoardData::Current();
    AbstractDestroyElementEffect* newEffect =
        effectInstance && board ? board->Provider()->GetDestroyEffect(effectInstance->Host()) : nullptr;
    // Without a template, a board or an effect the power-up is deselected instead, and the null
    // result keeps callers from running anything or calling finishCallback.
    if (!newEffect) {
        if (auto* controller = ControllerManager::Instance()->GetController<PowerUpsController>())
            controller->DeselectPowerUp(id);
        return nullptr;
    }
    newEffect->Host()->SetActive(true);
    newEffect->Host()->SetPosition(selectedBoardPiece->Host()->Position());
    // The effect is active and in place before Init, and Execute follows only in SetOff, which
    // leaves room for further settings.
    newEffect->Init({});
    return newEffect;
}

void InstanceEffectPowerUp::SetOff(AbstractDestroyElementEffect* newEffect, Engine::Action finishCallback) {
    newEffect->affectedRatio = affectedRatio;
    newEffect->Execute(selectedBoardPiece, [finishCallback](AbstractDestroyElementEffect*) { finishCallback(); });
}

void DestroyColorEffectPowerUp::OnNewBoardPieceSelected(Match3BoardPiece* boardPiece,
                                                        const Engine::Pointer& touchInfo) {
    // Read at the tap, since the tile may be gone when the effect starts. It must precede the base
    // call, which without a view can reach InstanceEffect before it returns.
    if (const DefaultTile* tile = boardPiece->Tile()) color = tile->TileColor();
    InstanceEffectPowerUp::OnNewBoardPieceSelected(boardPiece, touchInfo);
}

void DestroyColorEffectPowerUp::InstanceEffect(Engine::Action finishCallback) {
    AbstractDestroyElementEffect* newEffect = PlaceEffect();
    if (!newEffect) return;
    // Has to be set before SetOff, which executes the effect.
    newEffect->SetDestroyColor(color, false);
    SetOff(newEffect, std::move(finishCallback));
}

}  // namespace Gemvale::Core::PowerUps
