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
    if (CanBeHit(tileToDestroy)) Use({this, &DestroyTilePowerUp::HandleFinishUsePowerUp});
}

// A tile that would refuse the blow, such as the target of a butterfly on its way, must not cost the player a hammer.
bool DestroyTilePowerUp::IsValidBoardPiece(Match3BoardPiece* boardPiece) {
    return AbstractTouchablePowerUp::IsValidBoardPiece(boardPiece) && !boardPiece->IsRetained() &&
           boardPiece->Tile()->CanBeDestroyed(this);
}

void DestroyTilePowerUp::DestroySelectedTile() {
    if (tileToDestroy && !tileToDestroy->IsDestroying()) tileToDestroy->Destroy(this);
}

}  // namespace Gemvale::Core::PowerUps
