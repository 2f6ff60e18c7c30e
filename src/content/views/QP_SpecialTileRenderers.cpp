#include "content/views/QP_SpecialTileRenderers.h"

#include "engine/drawing/SpriteRenderer.h"
#include "engine/register/Register.h"

REGISTER_CLASS(QP_SpecialTileRenderer)
REGISTER_CLASS(QP_BombTileRenderer)
REGISTER_CLASS(QP_ColorBombTileRenderer)
REGISTER_CLASS(QP_DirectionalTileRenderer)
REGISTER_CLASS(QP_ObjectiveDestroyerRenderer)
REGISTER_CLASS(QP_TileEffectRenderer)
REGISTER_CLASS(QP_BombTileEffectRenderer)
REGISTER_CLASS(QP_DirectionalTileEffectRenderer)

void QP_SpecialTileRenderer::DestroyView(Engine::Object* /*source*/, bool useEffect, EndCallback endCallback) {
    if (!useEffect && !forceUseEffect) {
        endCallback(this);
        return;
    }
    AdvanceStateAnim();
    PlayDestruction();
    EndAfterDestroyDuration(std::move(endCallback));
}

void QP_BombTileRenderer::PlayDestruction() {
    Engine::MoveLocalZ(Host(), 0.25f, 0.2f);
}

void QP_ColorBombTileRenderer::PlayDestruction() {
    constexpr float delay = 0.8f;
    Engine::ScaleTo(Host(), 0, waitTime).SetDelay(delay);
    if (auto* picture = GetInChildren<Engine::SpriteRenderer>()) Engine::Fade(picture, 0, waitTime).SetDelay(delay);
}

void QP_TileEffectRenderer::OnCreate() {
    View::OnCreate();
    if (particlesEffect) particlesEffect->SetActive(false);
}

void QP_TileEffectRenderer::DestroyView(Engine::Object* source, bool useEffect, EndCallback endCallback) {
    View::DestroyView(source, useEffect, std::move(endCallback));
    Engine::StartRoutine(this, ShowParticles(useEffect));
}

Engine::Routine QP_TileEffectRenderer::ShowParticles(bool useEffect) {
    co_await Engine::Seconds(delayToStartDestruction);
    if (particlesEffect && useEffect) {
        particlesEffect->SetActive(true);
        co_await Engine::Seconds(destroyDuration);
    }
    RaiseOnDestroyViewFinished();
}
