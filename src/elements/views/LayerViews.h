#pragma once

#include "elements/views/StrechyTileView.h"

namespace Gemvale::Core::BoardComponent {

// A tile that writes how many layers it has left.
class StrechyLayerTileView : public StrechyTileView {
public:
    Engine::Ref<Engine::WorldText> layerText;

    void Init(Engine::Object* element, bool forceInit) override;
    void Hit(Engine::Object* sourceDestroy, EndCallback endCallback) override;

private:
    BOOST_DESCRIBE_CLASS(StrechyLayerTileView, (StrechyTileView), (layerText), (), ())
};

// A cell that writes how many layers it has left, and changes colour with each that goes.
class LayerBoardPieceView : public View {
public:
    Engine::Ref<Engine::WorldText> layerText;
    Engine::Colour HitColor;
    Engine::Colour DestroyedColor{0, 0, 0, 1};

    void Init(Engine::Object* element, bool forceInit) override;
    void Hit(Engine::Object* sourceDestroy, EndCallback endCallback) override;
    void DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) override;

protected:
    Engine::Colour initialColor;
    Engine::Ref<Engine::SpriteRenderer> viewRenderer;

private:
    BOOST_DESCRIBE_CLASS(LayerBoardPieceView, (View), (layerText, HitColor, DestroyedColor), (), ())
};

// A plain cell for boards on which something is tried out.
class TestPieceView : public View {
public:
    Engine::Colour HitColor;

    void Init(Engine::Object* element, bool forceInit) override;
    void Hit(Engine::Object* sourceDestroy, EndCallback endCallback) override;
    void DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) override;

protected:
    Engine::Colour initialColor;
    Engine::Ref<Engine::SpriteRenderer> viewRenderer;

private:
    BOOST_DESCRIBE_CLASS(TestPieceView, (View), (HitColor), (), ())
};

}  // namespace Gemvale::Core::BoardComponent
