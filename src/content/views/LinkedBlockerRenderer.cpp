#include "content/views/LinkedBlockerRenderer.h"

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "content/tiles/LinkedBlockerTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/animation/StateMachine.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"
#include "engine/tween/Tween.h"
#include "services/GameObjectExtensions2.h"
#include "services/sound/SoundManager.h"

REGISTER_ENUM(LinkedDirection)
REGISTER_CLASS(LinkedDirectionRenderer)
REGISTER_CLASS(LinkedBlockerRenderer)
REGISTER_CLASS(LinkedBlockerAnimationEventHandler)

namespace {

constexpr float SpreadTime = 0.5f;

}  // namespace

void LinkedBlockerRenderer::SetupView() {
    linkedBlockerOwner = dynamic_cast<LinkedBlockerTile*>(Owner());
    QP_LayeredBlockerRenderer::SetupView();
}

void LinkedBlockerRenderer::BlockedViewAspect() {
    if (blockImg) blockImg->SetActive(true);
}

// Drawing the chain

void LinkedBlockerRenderer::SetupLinkedGroupRenderer() {
    if (!linkedBlockerOwner) return;
    FindNeighbours();
    const LinkedDirection direction = WantedDirection();
    curRendererIndex = ChooseVariant(direction);
    if (curRendererIndex < 0) return;

    const LinkedDirectionRenderer& variant = linkedDirectionRenderers[curRendererIndex];
    layersPivot = variant.layersPivot;
    if (variant.bg) variant.bg->SetLocalEuler({0, 0, BackgroundAngle(direction)});
    if (variant.go) {
        variant.go->SetActive(true);
        rendererAnimator = variant.go->GetInChildren<Engine::StateMachine>();
    }
    SetInitialLayers(Health());
}

void LinkedBlockerRenderer::FindNeighbours() {
    const Match3BoardPiece* cell = linkedBlockerOwner->BoardPiece();
    if (!cell) return;
    for (LinkType side : {LinkType::Top, LinkType::Bottom, LinkType::Left, LinkType::Right}) {
        const Match3BoardPiece* next = cell->GetNeighbour(side);
        auto* link = next && next->Tile() ? Engine::As<LinkedBlockerTile>(next->Tile()) : nullptr;
        if (!link || link->group != linkedBlockerOwner->group) continue;
        if (link->orderInGroup == linkedBlockerOwner->orderInGroup - 1) beforeTile = link;
        if (link->orderInGroup == linkedBlockerOwner->orderInGroup + 1) afterTile = link;
    }
}

LinkedDirection LinkedBlockerRenderer::WantedDirection() const {
    if (!beforeTile || !afterTile) return LinkedDirection::End;
    const BoardCoord before = beforeTile->BoardPiece()->BoardPosition();
    const BoardCoord after = afterTile->BoardPiece()->BoardPosition();
    return before.row == after.row || before.col == after.col ? LinkedDirection::Middle : LinkedDirection::Corner;
}

// Not the one before it again, unless there is no other.
int LinkedBlockerRenderer::ChooseVariant(LinkedDirection direction) const {
    const bool isMiddle = direction == LinkedDirection::Middle;
    const bool isVertical =
        isMiddle && beforeTile->BoardPiece()->BoardPosition().col == afterTile->BoardPiece()->BoardPosition().col;
    const LinkedBlockerRenderer* before = beforeTile ? beforeTile->Renderer() : nullptr;
    const int taken = before && direction != LinkedDirection::Corner ? before->curRendererIndex : -1;
    std::vector<int> fitting;
    for (int i = 0; i < int(linkedDirectionRenderers.size()); i++) {
        const LinkedDirectionRenderer& variant = linkedDirectionRenderers[i];
        if (variant.direction == direction && (!isMiddle || variant.isVertical == isVertical)) fitting.push_back(i);
    }
    if (fitting.size() > 1) std::erase(fitting, taken);
    return fitting.empty() ? -1 : fitting[Engine::Random::Int(0, int(fitting.size()))];
}

// Unturned, an end hangs on a neighbour below it, and a corner joins one above with one to the right.
float LinkedBlockerRenderer::BackgroundAngle(LinkedDirection direction) const {
    const BoardCoord here = linkedBlockerOwner->BoardPiece()->BoardPosition();
    bool above = false, below = false, left = false, right = false;
    for (const auto& neighbour : {beforeTile, afterTile}) {
        if (!neighbour) continue;
        const BoardCoord there = neighbour->BoardPiece()->BoardPosition();
        above |= there.row < here.row;
        below |= there.row > here.row;
        left |= there.col < here.col;
        right |= there.col > here.col;
    }
    if (direction == LinkedDirection::Corner) return below ? (left ? 180 : -90) : (left ? 90 : 0);
    if (direction == LinkedDirection::End) return above ? 180 : left ? -90 : right ? 90 : 0;
    return 0;
}

// Layers and hits

void LinkedBlockerRenderer::SetInitialLayers(int layers) {
    if (layersPivot) QP_LayeredBlockerRenderer::SetInitialLayers(layers);
}

void LinkedBlockerRenderer::ShowLayer(int layerIdx) {
    if (layerIdx <= 0 || !layersPivot) return;
    for (int i = 0; i < layersPivot->ChildCount(); i++) layersPivot->Child(i)->SetActive(layerIdx == i + 1);
}

// The lantern alone.
void LinkedBlockerRenderer::PrepareForFlyToObjective() {
    ShowLayer(1);
    if (blockImg) blockImg->SetActive(false);
    if (curRendererIndex >= 0 && linkedDirectionRenderers[curRendererIndex].bg)
        linkedDirectionRenderers[curRendererIndex].bg->SetActive(false);
}

void LinkedBlockerRenderer::HitEventHandler() {
    ShowLayer(Health());
}

void LinkedBlockerRenderer::Hit(Engine::Object* /*source*/, EndCallback endCallback) {
    if (Health() == 0) return;
    SoundManager::Play(SoundEvents::TILE_LINKED_BLOCKER_HIT);
    if (rendererAnimator) rendererAnimator->SetTrigger("Hit");
    SpawnHitParticles(Health());
    for (const auto& next : {afterTile, beforeTile}) {
        if (next && next->Renderer()) next->Renderer()->SpreadHit(linkedBlockerOwner);
    }
    endCallback(this);
}

void LinkedBlockerRenderer::SpreadHit(LinkedBlockerTile* origin) {
    if (spreading || !linkedBlockerOwner || linkedBlockerOwner->IsDestroying()) return;
    spreading = true;
    if (rendererAnimator) rendererAnimator->SetTrigger("Spread");
    if (spreadParticles) GameObjectExtensions2::InstantiateOnParent(spreadParticles, Host());
    Engine::After(this, SpreadTime, [this] {
        spreading = false;
        if (rendererAnimator) rendererAnimator->ResetTrigger("Spread");
    });
    for (const auto& next : {afterTile, beforeTile}) {
        if (!next || next == origin) continue;
        Engine::After(this, spreadDelay, [this, next] {
            if (next && next->Renderer()) next->Renderer()->SpreadHit(linkedBlockerOwner);
        });
    }
}

void LinkedBlockerRenderer::DestroyView(Engine::Object* /*source*/, bool /*useEffect*/, EndCallback endCallback) {
    SoundManager::Play(SoundEvents::TILE_LINKED_BLOCKER_DESTROY);
    TriggerBreaking(rendererAnimator, "Destroy");
    if (blockImg) Engine::ScaleTo(blockImg, 0, destroyDuration).SetEase(Engine::Ease::InQuad);
    SpawnHitParticles(0);
    EndAfterDestroyDuration(std::move(endCallback));
}

void LinkedBlockerAnimationEventHandler::HitEvent() {
    if (linkedBlockerRenderer) linkedBlockerRenderer->HitEventHandler();
}
