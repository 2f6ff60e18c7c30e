#include "content/views/QP_BlockerRenderers.h"

#include <algorithm>

#include "content/tiles/QP_DefaultTile.h"
#include "engine/animation/StateMachine.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "services/GameObjectExtensions2.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_LayeredRenderer)
REGISTER_CLASS(QP_LayeredBlockerRenderer)
REGISTER_CLASS(QP_HoneyTileRenderer)
REGISTER_CLASS(QP_NormalTileBlockerRenderer)
REGISTER_CLASS(QP_GravityBlockerTileRenderer)

namespace {

constexpr float ParticlesTime = 3;
constexpr float CoverParticlesTime = 2;

std::string LowerCase(std::string text) {
    for (char& letter : text) letter = char(std::tolower(letter));
    return text;
}

}  // namespace

// Layers

int QP_LayeredRenderer::Health() const {
    return ownerElement ? ownerElement->Health() : 0;
}

void QP_LayeredRenderer::SpawnParticles(const Engine::SceneObject* source, float seconds) {
    if (!source) return;
    Engine::SceneObject* particles = GameObjectExtensions2::InstantiateOnParent(source, Host());
    particles->SetParent(nullptr);
    if (seconds > 0) Engine::Destroy(particles, seconds);
}

void QP_LayeredRenderer::SpawnHitParticles(int health, float seconds) {
    if (health >= 0 && health < int(hitParticles.size())) SpawnParticles(hitParticles[health], seconds);
}

void QP_LayeredRenderer::TriggerBreaking(Engine::StateMachine* breaking, const char* trigger) {
    if (!breaking) return;
    auto* tile = ownerElement ? Engine::As<QP_DefaultTile>(ownerElement) : nullptr;
    breaking->SetBool("Flies", tile && !tile->ShouldUseDestructionEffect());
    breaking->SetTrigger(trigger);
}

// A stack of pictures

void QP_LayeredBlockerRenderer::SetupView() {
    QP_LayeredRenderer::SetupView();
    SetInitialLayers(Health());
}

void QP_LayeredBlockerRenderer::SetInitialLayers(int layers) {
    ShowLayer(layers);
}

void QP_LayeredBlockerRenderer::ShowLayer(int layerIdx) {
    if (!layersPivot) return;
    for (int i = 0; i < layersPivot->ChildCount(); i++) layersPivot->Child(i)->SetActive(i == 0 || i < layerIdx);
}

void QP_LayeredBlockerRenderer::Hit(Engine::Object* /*source*/, EndCallback endCallback) {
    const int health = Health();
    SoundManager::Play(SoundEvents::LAYERED_BLOCKER_HIT);
    SpawnHitParticles(health, ParticlesTime);
    if (layeredBlockerAnimator) layeredBlockerAnimator->SetTrigger("layer" + std::to_string(health));
    ShowLayer(health);
    endCallback(this);
}

void QP_LayeredBlockerRenderer::DestroyView(Engine::Object* /*source*/, bool /*useEffect*/, EndCallback endCallback) {
    SoundManager::Play(SoundEvents::LAYERED_BLOCKER_DESTROY);
    SpawnHitParticles(0, ParticlesTime);
    TriggerBreaking(layeredBlockerAnimator, "layer0");
    EndAfterDestroyDuration(std::move(endCallback));
}

void QP_LayeredBlockerRenderer::PrepareForFlyToObjective() {
    ShowLayer(1);
}

// Honey pot

void QP_HoneyTileRenderer::SetInitialLayers(int layers) {
    ShowLayer(layers);
    for (int i = 0; i < int(covers.size()); i++) {
        if (covers[i]) covers[i]->SetActive(i < layers - 1);
    }
}

void QP_HoneyTileRenderer::Hit(Engine::Object* /*source*/, EndCallback endCallback) {
    const int health = Health();
    if (health <= 0) return;
    if (health == 1) {
        SoundManager::Play(SoundEvents::TILE_HONEY_POP_2);
        if (animator) animator->SetTrigger("RemoveHardCover");
    } else {
        if (health == 2) SoundManager::Play(SoundEvents::TILE_HONEY_POP_1);
        if (animator) animator->SetTrigger("Hit");
    }
    SetInitialLayers(health);
    SpawnParticles(hitEffectParticles);
    endCallback(this);
}

void QP_HoneyTileRenderer::DestroyView(Engine::Object* /*source*/, bool /*useEffect*/, EndCallback endCallback) {
    SoundManager::Play(SoundEvents::TILE_HONEY_BREAK);
    SpawnParticles(destroyEffectParticles);
    if (animator) animator->SetTrigger("Destroy");
    EndAfterDestroyDuration(std::move(endCallback));
}

// Covered tile

void QP_NormalTileBlockerRenderer::SetupView() {
    QP_LayeredRenderer::SetupView();
    if (const DefaultTile* tile = Tile()) SetColor(tile->TileColor());
    SetLayers(Health());
}

void QP_NormalTileBlockerRenderer::SetColor(TileColorType color) {
    const std::string wanted = LowerCase(Engine::NameOf(color));
    const auto found = std::find_if(colors.begin(), colors.end(), [&](const auto& sprite) {
        return sprite && LowerCase(sprite->Name()).find(wanted) != std::string::npos;
    });
    if (found != colors.end() && tileRenderer) tileRenderer->SetSprite(*found);
}

void QP_NormalTileBlockerRenderer::DeactivateAllLayers() {
    for (const auto& layer : layers) {
        if (layer) layer->SetActive(false);
    }
}

void QP_NormalTileBlockerRenderer::SetLayers(int health) {
    DeactivateAllLayers();
    if (health >= 0 && health < int(layers.size()) && layers[health]) layers[health]->SetActive(true);
    if (tileRenderer) tileRenderer->Host()->SetActive(true);
}

void QP_NormalTileBlockerRenderer::Hit(Engine::Object* /*source*/, EndCallback endCallback) {
    const int health = Health();
    if (health > 0) {
        SoundManager::Play(SoundEvents::TILE_LOCKED_HIT);
        SpawnHitParticles(health, CoverParticlesTime);
        SetLayers(health);
        if (destroyAnimator) destroyAnimator->SetTrigger("Hit");
    }
    endCallback(this);
}

// The tile that was below it stands there already.
void QP_NormalTileBlockerRenderer::DestroyView(Engine::Object* /*source*/, bool /*useEffect*/,
                                               EndCallback endCallback) {
    SoundManager::Play(SoundEvents::TILE_LOCKED_HIT);
    DeactivateAllLayers();
    if (tileRenderer) tileRenderer->Host()->SetActive(false);
    SpawnHitParticles(0, CoverParticlesTime);
    Engine::After(this, realDestroyTime, [this, endCallback] { endCallback(this); });
}

// Only the cover is counted; the tile stays.
void QP_NormalTileBlockerRenderer::PrepareForFlyToObjective() {
    SetLayers(1);
    if (tileRenderer) tileRenderer->Host()->SetActive(false);
}

// Falling blocker

void QP_GravityBlockerTileRenderer::SetupView() {
    QP_TileView::SetupView();
    gravityBlockerOwner = ownerElement ? Engine::As<QP_DefaultTile>(ownerElement) : nullptr;
    UpdateHealthInView();
}

void QP_GravityBlockerTileRenderer::UpdateHealthInView() {
    if (gravityBlockerOwner) ShowLayer(gravityBlockerOwner->Health());
}

void QP_GravityBlockerTileRenderer::ShowLayer(int health) {
    if (!layersParent) return;
    for (int i = 0; i < layersParent->ChildCount(); i++) layersParent->Child(i)->SetActive(health == i + 1);
}

void QP_GravityBlockerTileRenderer::Hit(Engine::Object* source, EndCallback endCallback) {
    QP_TileView::Hit(source, std::move(endCallback));
    SoundManager::Play(SoundEvents::TILE_GRAVITY_BLOCKER_MATCH);
    if (!gravityBlockerOwner || gravityBlockerOwner->Health() <= 0) return;
    UpdateHealthInView();
    if (destroyAnimator) destroyAnimator->SetTrigger("Hit");
}

void QP_GravityBlockerTileRenderer::PrepareForFlyToObjective() {
    ShowLayer(1);
}
