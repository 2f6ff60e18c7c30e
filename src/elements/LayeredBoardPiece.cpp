/*
 * Gives a cell layers that are taken off one hit at a time, while the cell itself stays.
 * Destroyed, detached or neighbouring tiles and effects lead through DestroyCurrentLayer to
 * PreDestroy, which takes health and reports what is left. A jail builds on this: it saves the
 * settings of the tile put into it, restricts that tile, and gives the settings back when the last
 * layer has gone.
 */
#include "elements/LayeredBoardPiece.h"

#include "elements/DefaultTile.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(LayeredBoardPiece)
REGISTER_CLASS(JailBlockerBoardPiece)

bool LayeredBoardPiece::CanBeDestroyed(Engine::Object* /*source*/) const {
    return !isDestroying && !sourceDestroy;
}

// A match locks the cells of its tiles while it destroys them; that must not protect their layers from it.
bool LayeredBoardPiece::PreDestroy() {
    // A lock stops others, but not a call from DestroyCurrentLayer, which names the cell as its
    // own source.
    const bool byItself = sourceDestroy == this;
    if (!HasLayer() || (IsLocked() && !byItself)) return false;
    TakeHealth();
    NotifyLayerDestroyed();
    // Also false after a hit, so that losing a layer, even the last, doesn't destroy the cell.
    return false;
}

void LayeredBoardPiece::DestroyCurrentLayer() {
    Destroy(this);
}
void LayeredBoardPiece::NotifyLayerDestroyed() {
    OnBoardPieceLayerDestroyed(this, health);
}

void LayeredBoardPiece::RaiseEventTileDestroyed(DefaultTile* destroyedTile) {
    Match3BoardPiece::RaiseEventTileDestroyed(destroyedTile);
    if (DestroyLayerOnDestroyTile) DestroyCurrentLayer();
}

void LayeredBoardPiece::RaiseEventTileDetached(DefaultTile* detachedTile) {
    Match3BoardPiece::RaiseEventTileDetached(detachedTile);
    if (DestroyLayerOnDetachTile) DestroyCurrentLayer();
}

void LayeredBoardPiece::OnNearTileDestoy(DefaultTile* nearTile) {
    Match3BoardPiece::OnNearTileDestoy(nearTile);
    if (!DestroyLayerOnNearbyMatch) return;
    // With the colour check on, a missing tile counts as the wrong colour.
    if (CheckColorOnDestroy && (!nearTile || nearTile->TileColor() != LayerColor)) return;
    DestroyCurrentLayer();
}

void LayeredBoardPiece::ElementAffectedBy(AbstractDestroyElementEffect* effect) {
    Match3BoardPiece::ElementAffectedBy(effect);
    // If there is a tile, the layer is left to that tile's own destruction, through
    // RaiseEventTileDestroyed.
    if (!Tile()) DestroyCurrentLayer();
}

void LayeredBoardPiece::InitWith(Match3BoardPiece* other) {
    Match3BoardPiece::InitWith(other);
    const auto* layered = dynamic_cast<LayeredBoardPiece*>(other);
    if (!layered) return;
    DestroyLayerOnDestroyTile = layered->DestroyLayerOnDestroyTile;
    DestroyLayerOnDetachTile = layered->DestroyLayerOnDetachTile;
    DestroyLayerOnNearbyMatch = layered->DestroyLayerOnNearbyMatch;
}

void JailBlockerBoardPiece::OnCreate() {
    LayeredBoardPiece::OnCreate();
    allowTileFalling = false;
    allowTileDestroy = false;
}

// Only now is its health the level's. Without a layer to lose it would never open.
void JailBlockerBoardPiece::InitComponent(bool forceInit) {
    LayeredBoardPiece::InitComponent(forceInit);
    if (!HasLayer()) allowTileFalling = allowTileDestroy = true;
}

void JailBlockerBoardPiece::RaiseTileChangedEvent(DefaultTile* newTile) {
    if (newTile && HasLayer()) {
        // Must come before the changes below, or RestoreState would give the tile back its jailed
        // settings.
        SaveState(newTile);
        newTile->SetMoveEnabled(allowTileFalling);
        newTile->SetIsUserMoveable(false);
        newTile->SetCanBeMovedOnReshuffle(false);  // outside it would never move again
        // A tile whose destruction opens the jail has to stay destructible.
        if (!DestroyLayerOnDestroyTile) newTile->SetIsDestructible(false);
    }
    LayeredBoardPiece::RaiseTileChangedEvent(newTile);
}

void JailBlockerBoardPiece::NotifyLayerDestroyed() {
    LayeredBoardPiece::NotifyLayerDestroyed();
    // The flag keeps a further notice from restoring twice.
    if (!HasLayer() && !restoreCompleted) RestoreState();
}

void JailBlockerBoardPiece::SaveState(DefaultTile* captive) {
    if (captive) {
        tileFallEnabled = captive->MoveEnabled();
        canBeMatched = captive->CanBeMatched();
        isUserMoveable = captive->IsUserMoveable();
        canBeMovedOnReshuffle = captive->CanBeMovedOnReshuffle();
        // The cell's own flag stores the tile's value until RestoreState reads it; CanBeDestroyed
        // above doesn't look at it.
        SetIsDestructible(captive->IsDestructible());
    }
    restoreCompleted = false;
}

void JailBlockerBoardPiece::RestoreState() {
    // The tile may be gone by now; the cell opens all the same.
    if (DefaultTile* captive = Tile()) {
        captive->SetIsUserMoveable(isUserMoveable);
        captive->SetCanBeMovedOnReshuffle(canBeMovedOnReshuffle);
        captive->SetMoveEnabled(tileFallEnabled);
        captive->SetIsDestructible(IsDestructible());
    }
    restoreCompleted = true;
    allowTileFalling = true;
    allowTileDestroy = true;
}

void JailBlockerBoardPiece::InitWith(Match3BoardPiece* other) {
    LayeredBoardPiece::InitWith(other);
    if (const auto* jail = dynamic_cast<JailBlockerBoardPiece*>(other)) canMatchTile = jail->canMatchTile;
}

}  // namespace Gemvale::Core::BoardElement
