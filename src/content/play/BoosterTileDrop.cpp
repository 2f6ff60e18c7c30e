#include "content/play/BoosterTileDrop.h"

#include "content/tiles/QP_DefaultTile.h"
#include "elements/View.h"
#include "engine/objects/Scene.h"
#include "engine/tween/Tween.h"

REGISTER_CLASS(BoosterTileDrop)

namespace {

// What the new tile has replaced. It still knows its cell, and goes at the frame's end.
QP_DefaultTile* TileBelow(const DefaultTile* tile) {
    for (const Engine::SceneObject* other : tile->Host()->Parent()->Children()) {
        auto* old = other->Get<QP_DefaultTile>();
        if (old && old != tile && old->BoardPiece() == tile->BoardPiece()) return old;
    }
    return nullptr;
}

}  // namespace

void BoosterTileDrop::OnStart() {
    const auto* tile = GetInParents<DefaultTile>();
    if (!tile || !tile->view) return;
    // One that a goal still wants flies there instead.
    if (QP_DefaultTile* old = TileBelow(tile); old && old->view && old->ShouldUseDestructionEffect()) {
        below = old->view->Host();
        below->SetParent(Host());
    }
    Engine::SceneObject* view = tile->view->Host();
    const Engine::Vector3 place = view->LocalPosition();
    view->SetLocalPosition(place + Engine::Vector3(0, height, -1));
    Engine::MoveLocal(view, place, duration)
        .SetEase(Engine::Ease::InQuad)
        .OnComplete({this, [this, view] {
                         Engine::Destroy(below);
                         if (impact) impact->SetActive(true);
                         Engine::PunchScale(view, {0.25f, -0.25f, 0}, 0.35f, 5, 0.6f);
                     }});
}
