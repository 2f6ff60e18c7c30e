#include "content/views/QP_DropTileRenderer.h"

#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "elements/DefaultTile.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "services/GameObjectExtensions2.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_DropTileRenderer)

void QP_DropTileRenderer::Init(Engine::Object* element, bool forceInit) {
    if (!renders.empty()) SelectDropRender(renderIdx++ % int(renders.size()));
    QP_TileView::Init(element, forceInit);
}

void QP_DropTileRenderer::SelectDropRender(int index) {
    for (int i = 0; i < int(renders.size()); i++) {
        if (renders[i]) renders[i]->SetActive(i == index);
    }
}

void QP_DropTileRenderer::OnStart() {
    QP_TileView::OnStart();
    if (goKeyParticles) GameObjectExtensions2::InstantiateOnParent(goKeyParticles.Readable(), Host());
}

void QP_DropTileRenderer::Drop(Engine::SceneObject* origin, Engine::Action onFinished) {
    SoundManager::Play(SoundEvents::TILE_DROP);
    const DefaultTile* tile = Tile();
    const Match3BoardRenderer* board = tile && tile->Board() ? tile->Board()->BoardRenderer() : nullptr;
    const float cell = board ? board->verticalTileDistance : 1;
    const Engine::Vector3 below = origin->LocalPosition() - Engine::Vector3(0, cell * origin->LocalScale().x, 0);
    Engine::MoveLocal(origin, below, tileDropAnimDelay).SetEase(Engine::Ease::InSine).OnComplete(std::move(onFinished));
}

void QP_DropTileRenderer::DestroyView(Engine::Object* /*source*/, bool /*useEffect*/, EndCallback endCallback) {
    EndAfterDestroyDuration(std::move(endCallback));
}
