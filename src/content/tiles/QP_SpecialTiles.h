#pragma once

#include "core/UseFramework.h"
#include "elements/tiles/ComboTiles.h"
#include "matching/rules/ComboMatchRuleTilesCombined.h"

// Clears the area around it.
class QP_BombTile : public BombTile {
public:
    void InitComponent(bool forceInit) override;

private:
    BOOST_DESCRIBE_CLASS(QP_BombTile, (BombTile), (), (), ())
};

// Clears all tiles of one colour.
class QP_ColorBombTile : public DestroyTilesByColor {
public:
    Engine::Ref<DefaultTile> combinedTile;  // with which it was last swapped

    void InitComponent(bool forceInit) override;
    void RaiseEventSwitchSuccess(DefaultTile* neighborTile) override;
    bool CanBeMatchedWith(DefaultTile* tile) const override;

private:
    BOOST_DESCRIBE_CLASS(QP_ColorBombTile, (DestroyTilesByColor), (), (), ())
};

// Clears a row or a column: that along which it was swapped, or across the line that sets it off.
class QP_DirectionalDestroyTile : public DestroyLineTile {
public:
    Engine::Ref<Engine::SceneObject> RowEffectPrefab;
    Engine::Ref<Engine::SceneObject> ColumnEffectPrefab;

    void InitComponent(bool forceInit) override;
    void RaiseOnStartElementDestroy() override;
    void RaiseEventSwitchSuccess(DefaultTile* neighborTile) override;
    void DestroyOnTap() override;

private:
    void TakeLine(bool row);

    BOOST_DESCRIBE_CLASS(QP_DirectionalDestroyTile, (DestroyLineTile), (RowEffectPrefab, ColumnEffectPrefab), (), ())
};

// The butterfly. It flies to a tile that a goal still needs, and carries the special tile it was swapped with.
class QP_ObjectiveDestroyerTile : public DestroyTargetTile {
public:
    Engine::Ref<Engine::SceneObject> goSpecialsPivot;  // what it can carry, hidden

    void InitComponent(bool forceInit) override;
    void RaiseEventSwitchSuccess(DefaultTile* neighborTile) override;

private:
    BOOST_DESCRIBE_CLASS(QP_ObjectiveDestroyerTile, (DestroyTargetTile), (goSpecialsPivot), (), ())
};

// Two special tiles that are swapped go off as one: only the effect of the pair runs, and only the leading tile bursts.
class QP_ComboMatchRuleTilesCombined : public ComboMatchRuleTilesCombined {
public:
    void DestroyComboTiles(const TileList& tileList) override;

protected:
    bool effectUsed = false;

private:
    BOOST_DESCRIBE_CLASS(QP_ComboMatchRuleTilesCombined, (ComboMatchRuleTilesCombined), (), (), ())
};
