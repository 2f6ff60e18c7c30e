/*
 * Runs power-ups whose blow is timed by animation events. Init subscribes to those events, Execute
 * puts the view over the chosen tile and shows it, and the events then drive the hit, the
 * destruction and the finish callback. The hammer shows its impact on the hit event and destroys
 * the tile on a separate one. The custom tool does all its work on the hit: it holds falls,
 * destroys the tile if it can, and spreads an effect from the cell after a delay.
 */
#include "content/play/QP_StrikingPowerUps.h"

#include <algorithm>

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

namespace {

// Its tile, or a layer of what covers it.
bool CanBreak(const Engine::Ref<Match3BoardElement>& element) {
    const auto* cell = Engine::As<Match3BoardPiece>(element);
    // A cell with health 2 passes even if its tile is indestructible; at health 1 the tile alone
    // decides, and an empty cell fails.
    return cell && (cell->Health() > 1 || (cell->Tile() && cell->Tile()->IsDestructible()));
}

}  // namespace

void QP_StrikingPowerUp::Init() {
    DestroyTilePowerUp::Init();
    if (viewGO) viewGO->SetActive(false);
    // These events belong to the class, not to one animation, so Clean has to take off the same
    // three handlers.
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
    // Kept because the end usually comes later, from the animation's finish event.
    OnFinishCallback = std::move(finishCallback);
    // Without a view there is no animation to send the events, so the tile goes and the use ends
    // within this call.
    if (!viewGO) {
        DestroySelectedTile();
        HandleOnFinishHitAnimation();
        return;
    }
    SoundManager::Play(SoundEvents::POWER_UP_HAMMER);
    Engine::Vector3 place = tileToDestroy->Host()->Position();
    // Only x and y come from the tile; the view keeps its own depth.
    place.z = viewGO->Position().z;
    viewGO->SetPosition(place);
    // It swings from the side where there is more room.
    const auto* board = tileToDestroy->BoardPiece() ? tileToDestroy->BoardPiece()->Board() : nullptr;
    // Of 9 columns, column 4 gives 8 and keeps the normal side, while column 5 gives 10 and
    // mirrors the view. Of 8 columns, column 4 is already mirrored.
    const bool isOnTheRight = board && tileToDestroy->BoardPiece()->BoardCoord().col * 2 >= board->NumColumns();
    viewGO->SetLocalScale({isOnTheRight ? -1 : 1, 1, 1});
    viewGO->SetActive(true);
}

void QP_StrikingPowerUp::HandleOnFinishHitAnimation() {
    if (!viewGO) Engine::Log::Error("[" + Class().shortName + "] ViewGO NULL");
    OnFinishCallback();
}

// A wrong tap doesn't count as the player's choice: the right cell can still be tapped.
bool QP_StrikingPowerUp::IsValidBoardPiece(Match3BoardPiece* boardPiece) {
    // A forced target still has to pass CanStrike, so a tutorial's cell is refused while its tile
    // can't be struck.
    return (!forcedTarget || forcedTarget == boardPiece) && CanStrike(boardPiece);
}

void QP_PowerUp_Hammer::HandleOnHit() {
    // Shows the impact only; the tile is destroyed by HandleOnDestroyTile.
    if (!tileToDestroy || !powerUpHammerEffect) return;
    Engine::Instantiate(powerUpHammerEffect, tileToDestroy->Host()->Position(), Engine::Quaternion(1, 0, 0, 0));
}

// What can't be destroyed itself will do: the effect spreads from its cell.
bool QP_PowerUp_Custom::CanStrike(Match3BoardPiece* boardPiece) {
    const DefaultTile* tile = boardPiece && !boardPiece->IsEmpty() ? boardPiece->Tile() : nullptr;
    // The reach test comes last because it instantiates a trial effect; a destructible tile never
    // needs it.
    return tile && !tile->IsMoving() && !tile->IsDestroying() && (tile->IsDestructible() || IsInReach(boardPiece));
}

// Amid sacks, which nothing breaks, the tool would be spent for nothing.
bool QP_PowerUp_Custom::IsInReach(Match3BoardPiece* from) const {
    if (!powerUpCrossEffect) return false;
    // The trial copy only collects its targets and is never executed, so the board stays as it is.
    // It is destroyed before the answer is returned.
    Engine::SceneObject* trial = Engine::Instantiate(powerUpCrossEffect);
    bool found = false;
    if (auto* effect = trial->Get<AbstractDestroyElementEffect>()) {
        effect->BoardElement = from;
        effect->GetAffectedElements();
        found = std::ranges::any_of(effect->AffectedElements, CanBreak);
    }
    Engine::DestroyNow(trial);
    return found;
}

void QP_PowerUp_Custom::OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer&) {
    // The cell is kept beside the tile because the effect starts from the cell, even when the tile
    // itself can't be destroyed.
    selectedBoardPiece = boardPiece;
    tileToDestroy = boardPiece->Tile();
    Use({this, &QP_PowerUp_Custom::HandleFinishUsePowerUp});
}

void QP_PowerUp_Custom::DestroySelectedTile() {
    // CanStrike also lets indestructible tiles through for the sake of the effect; those are left
    // standing here.
    if (tileToDestroy && tileToDestroy->IsDestructible() && !tileToDestroy->IsDestroying()) {
        tileToDestroy->Destroy(this);
    }
}

void QP_PowerUp_Custom::HandleOnHit() {
    const Engine::Ref<Match3BoardPiece> cell = selectedBoardPiece;
    if (!cell) return;
    const Engine::Vector3 place = cell->Host()->Position();
    if (!powerUpCrossEffect) {
        DestroySelectedTile();
        return;
    }
    // Taken before the tile goes, or another could fall into the cell before the effect starts. It
    // is shared because both the delayed call and the effect's end callback carry it.
    const auto fallHold = std::make_shared<Match3Engine::LockHold>(cell->HoldFalls());
    DestroySelectedTile();
    // The cell's own business: the tool may be put away before.
    Engine::After(cell, delayToSpawnEffect, [cell, place, fallHold, source = powerUpCrossEffect] {
        auto* effect = Engine::Instantiate(source)->Get<AbstractDestroyElementEffect>();
        // Leaving here drops the last share of the hold, so falls resume without an effect.
        if (!effect) return;
        effect->Host()->SetActive(true);
        effect->Host()->SetPosition(place);
        effect->Init({});
        effect->Execute(cell, [fallHold](AbstractDestroyElementEffect*) { *fallHold = {}; });
    });
}
