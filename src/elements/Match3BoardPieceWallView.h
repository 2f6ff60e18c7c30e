#pragma once

#include "elements/View.h"

namespace Gemvale::Core::BoardComponent {

// The pictures of a wall on one side of its cell: child k is shown while k + 1 hits are left.
class WallDirectionRenderer {
public:
    BoardElement::LinkType direction = BoardElement::LinkType::Top;
    Engine::Ref<Engine::SceneObject> renderer;

    BOOST_DESCRIBE_CLASS(WallDirectionRenderer, (), (direction, renderer), (), ())
};

// Shows a wall on its side of the cell, more and more damaged, and how it breaks.
class Match3BoardPieceWallView : public View {
public:
    std::vector<WallDirectionRenderer> walls;
    float destroyTime = 0.25f;

    void Init(Engine::Object* element, bool forceInit) override;
    void SetupView() override;
    void SetupView(BoardElement::LinkType /*direction*/) { SetupView(); }  // its wall knows the side
    void HideWalls();
    void HitWall();
    void ShowLayer(int layerIdx);
    // Takes the wall's object away when it has been seen to break. Nobody waits for that, and nobody is called.
    void DestroyView(Match3BoardPieceWall* tile, Engine::Action onFinish);
    using View::DestroyView;

protected:
    Engine::Ref<Engine::SceneObject> renderer;  // of this wall's side
    Engine::Ref<Engine::ClipPlayer> rendererAnimation;
    Engine::Ref<Match3BoardPieceWall> ownerWall;

private:
    BOOST_DESCRIBE_CLASS(Match3BoardPieceWallView, (View), (walls, destroyTime), (), ())
};

}  // namespace Gemvale::Core::BoardComponent
