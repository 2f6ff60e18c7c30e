#pragma once

#include "elements/Match3BoardPiece.h"

namespace Gemvale::Core::BoardElement {

// A cell under layers, which go one by one with what happens to its tile and beside it. The layers are its health above
// 1: the cell itself always stays.
class LayeredBoardPiece : public Match3BoardPiece {
public:
    static inline Engine::Event<Match3BoardPiece*, int> OnBoardPieceLayerDestroyed;  // with the health that is left

    bool CheckColorOnDestroy = false;
    TileColorType LayerColor = TileColorType::None;  // of the neighbours that count
    bool DestroyLayerOnDestroyTile = true;
    bool DestroyLayerOnDetachTile = false;
    bool DestroyLayerOnNearbyMatch = false;

    int CurrentLayer() const { return health; }
    bool HasLayer() const { return health > 1; }

    bool CanBeDestroyed(Engine::Object* source) const override;
    bool PreDestroy() override;
    void ElementAffectedBy(Effect::AbstractDestroyElementEffect* effect) override;
    void RaiseEventTileDestroyed(DefaultTile* destroyedTile) override;
    void RaiseEventTileDetached(DefaultTile* detachedTile) override;
    void OnNearTileDestoy(DefaultTile* nearTile) override;
    void InitWith(Match3BoardPiece* other) override;

    virtual void DestroyCurrentLayer();
    virtual void NotifyLayerDestroyed();

private:
    BOOST_DESCRIBE_CLASS(LayeredBoardPiece, (Match3BoardPiece),
                         (CheckColorOnDestroy, LayerColor, DestroyLayerOnDestroyTile, DestroyLayerOnDetachTile,
                          DestroyLayerOnNearbyMatch),
                         (), ())
};

// Holds its tile captive until all layers are gone.
class JailBlockerBoardPiece : public LayeredBoardPiece {
public:
    bool canMatchTile = true;

    void OnCreate() override;
    void InitComponent(bool forceInit) override;
    void RaiseTileChangedEvent(DefaultTile* newTile) override;
    bool AllowSpawnTile() const override { return false; }
    void NotifyLayerDestroyed() override;
    void InitWith(Match3BoardPiece* other) override;

    virtual void SaveState(DefaultTile* captive);
    virtual void RestoreState();

protected:
    // The captive's own.
    bool tileFallEnabled = false;
    bool canBeMatched = false;
    bool isUserMoveable = false;
    bool canBeMovedOnReshuffle = false;
    bool restoreCompleted = false;

private:
    BOOST_DESCRIBE_CLASS(JailBlockerBoardPiece, (LayeredBoardPiece), (canMatchTile), (), ())
};

}  // namespace Gemvale::Core::BoardElement
