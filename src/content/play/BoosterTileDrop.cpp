#include "content/play/BoosterTileDrop.h"

#include "elements/DefaultTile.h"
#include "elements/View.h"
#include "engine/objects/Scene.h"
#include "engine/tween/Tween.h"

REGISTER_CLASS(BoosterTileDrop)

void BoosterTileDrop::OnStart() {
    const auto* tile = GetInParents<DefaultTile>();
    if (!tile || !tile->view) return;
    Engine::SceneObject* view = tile->view->Host();
    const Engine::Vector3 place = view->LocalPosition();
    view->SetLocalPosition(place + Engine::Vector3(0, height, -1));
    Engine::MoveLocal(view, place, duration)
        .SetEase(Engine::Ease::InQuad)
        .OnComplete({this, [this, view] {
                         if (impact) impact->SetActive(true);
                         Engine::PunchScale(view, {0.25f, -0.25f, 0}, 0.35f, 5, 0.6f);
                     }});
}
