#include "elements/powerups/DestroyTilePowerUp.h"

#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::PowerUps {

REGISTER_CLASS(DestroyTilePowerUp)

void DestroyTilePowerUp::Execute(Engine::Action finishCallback) {
    DestroySelectedTile();
    AbstractTouchablePowerUp::Execute(finishCallback);
}

void DestroyTilePowerUp::OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer& touchInfo) {
    AbstractTouchablePowerUp::OnNewBoardPieceSelected(boardPiece, touchInfo);
    tileToDestroy = boardPiece->Tile();
    if (!CanBeHit(tileToDestroy)) return;
    tileToDestroy->Retain(this, false);  // nobody else may take it while the hammer is in the air
    Use({this, &DestroyTilePowerUp::HandleFinishUsePowerUp});
}

// A tile that would refuse the blow, such as the target of a butterfly on its way, must not cost the player a hammer.
bool DestroyTilePowerUp::IsValidBoardPiece(Match3BoardPiece* boardPiece) {
    return AbstractTouchablePowerUp::IsValidBoardPiece(boardPiece) && !boardPiece->IsRetained() &&
           boardPiece->Tile()->CanBeDestroyed(this);
}

void DestroyTilePowerUp::DestroySelectedTile() {
    if (!tileToDestroy || tileToDestroy->IsDestroying()) return;
    tileToDestroy->Destroy(this);
    if (tileToDestroy->owner == this) tileToDestroy->Release(this);
}

}  // namespace Gemvale::Core::PowerUps
