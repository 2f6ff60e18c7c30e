/*
 * Shows the picture on its wall's side, with the child that fits the hits left. Init picks that
 * picture and its animation, on which SetupView, ShowLayer and DestroyView then work. The wall's
 * object is destroyed from here, at once or after a delay.
 */
#include "elements/Match3BoardPieceWallView.h"

#include "board/grid/WallData.h"
#include "elements/Match3BoardPieceWall.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "services/MonoBehaviorExtensions.h"

namespace Gemvale::Core::BoardComponent {

REGISTER_CLASS(WallDirectionRenderer)
REGISTER_CLASS(Match3BoardPieceWallView)

void Match3BoardPieceWallView::Init(Engine::Object* element, bool forceInit) {
    ownerWall = dynamic_cast<Match3BoardPieceWall*>(element);
    for (const WallDirectionRenderer& side : walls) {
        if (ownerWall && ownerWall->wallData && side.direction == ownerWall->wallData->WallDirection)
            renderer = side.renderer;
    }
    if (renderer) rendererAnimation = renderer->Get<Engine::ClipPlayer>();
    View::Init(element, forceInit);
}

void Match3BoardPieceWallView::SetupView() {
    HideWalls();
    // A wall whose side has no entry in walls has no picture, and all sides stay hidden.
    if (!renderer) return;
    renderer->SetActive(true);
    HitWall();
}

void Match3BoardPieceWallView::HideWalls() {
    for (const WallDirectionRenderer& side : walls) {
        if (side.renderer) side.renderer->SetActive(false);
    }
}

void Match3BoardPieceWallView::HitWall() {
    ShowLayer(ownerWall->Health);
}

// Layers count from 1 and children from 0: health 2 shows child 1 and hides the others, and health
// 0 hides them all.
void Match3BoardPieceWallView::ShowLayer(int layerIdx) {
    if (!renderer) return;
    for (int child = 0; child < renderer->ChildCount(); child++)
        renderer->Child(child)->SetActive(layerIdx == child + 1);
}

void Match3BoardPieceWallView::DestroyView(Match3BoardPieceWall* tile, Engine::Action) {
    // A ready-made match may break it before its board is shown.
    if (!Host()->ActiveInHierarchy()) {
        Engine::Destroy(tile->Host());
        return;
    }
    if (rendererAnimation) rendererAnimation->Play();
    MonoBehaviorExtensions::DoAfterSeconds(this, destroyTime, {tile, [tile] { Engine::Destroy(tile->Host()); }});
}

}  // namespace Gemvale::Core::BoardComponent
