#include "story/items/AreaMask.h"

#include <algorithm>
#include <utility>

#include "engine/drawing/MeshStandIn.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(AreaMask)

bool AreaMask::AlreadyRevealed() const {
    return std::ranges::count(Savegame::Current().unmaskedAreas, Name()) > 0;
}

void AreaMask::EnableRenderers(bool enable) {
    for (auto* renderer : GetAllInChildren<Engine::Renderer>(true)) renderer->SetEnabled(enable);
}

// Each card gets a material of its own. Its queue stays: with nothing but the order of drawing to tell near from far, a
// later one would lay a fading wall over the people before it.
void AreaMask::PrepareMaterialsForBlending() {
    if (std::exchange(materialsReady, true)) return;
    for (auto* renderer : GetAllInChildren<Engine::MeshRenderer>(true)) {
        materials.push_back(renderer->Materials().front());
    }
}

void AreaMask::SetAlpha(float alpha) {
    for (const auto& material : materials) {
        if (material) material->SetColour(material->Colour().WithAlpha(alpha));
    }
}

void AreaMask::Unmask(float duration, bool mask) {
    fade.Kill();
    EnableRenderers(true);
    PrepareMaterialsForBlending();
    if (!mask && !AlreadyRevealed()) Savegame::Current().unmaskedAreas.push_back(Name());

    const float from = mask ? 0 : 1;
    SetAlpha(from);
    fade = Engine::Value(this, from, 1 - from, duration, [this](float alpha) { SetAlpha(alpha); });
    fade.OnComplete({this, [this, mask] { EnableRenderers(mask); }});
    if (duration <= 0) fade.Kill(true);
}
