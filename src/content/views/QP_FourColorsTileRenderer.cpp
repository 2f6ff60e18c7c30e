#include "content/views/QP_FourColorsTileRenderer.h"

#include <algorithm>

#include "board/level/Match3BoardGameLogic.h"
#include "content/tiles/QP_FourColorsTile.h"
#include "engine/animation/StateMachine.h"
#include "engine/objects/Scene.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_FourColorsTileRenderer)
REGISTER_CLASS(QP_FourColorsTileRenderer::ColorTypes, .As("QP_FourColorsTileRenderer+ColorTypes"))

namespace {

constexpr float DelayToAppear = 0.5f;
// How the picture of the upper left pane is turned for the others, row by row.
constexpr Engine::Vector3 UpperLeft{-0.5f, 0.5f, 0};
constexpr float PaneTurns[] = {0, -90, 90, 180};

void Show(Engine::SceneObject* object, bool shown) {
    if (object) object->SetActive(shown);
}

// Around the middle of the window. What is painted on the pane stays upright.
void Turn(Engine::SceneObject* pane, float degrees) {
    const Engine::Quaternion turn = Engine::FromEuler({0, 0, degrees});
    pane->SetLocalRotation(turn);
    pane->SetLocalPosition(turn * UpperLeft);
    if (Engine::SceneObject* emblem = pane->Find("Emblem")) emblem->SetLocalRotation(glm::inverse(turn));
}

}  // namespace

void QP_FourColorsTileRenderer::Init(Engine::Object* element, bool forceInit) {
    const bool isNew = !initialized || forceInit;
    QP_TileView::Init(element, forceInit);
    fourColorsTile = dynamic_cast<QP_FourColorsTile*>(element);
    if (!isNew || !fourColorsTile) return;
    if (Host()->ChildCount() > 0) Host()->Child(0)->SetActive(false);
    PlacePanes();
    fourColorsTile->OnColorDestroyed.Add(this, &QP_FourColorsTileRenderer::HandleOnColorDestroyed);
    auto* logic = Match3BoardGameLogic::Existing();
    if (!logic) return;
    if (logic->IsReady()) {
        ShowAll();
    } else {
        logic->OnStartGame.Add(this, &QP_FourColorsTileRenderer::HandleOnStartGame);
    }
}

// Each colour has the place that the tile gives it.
void QP_FourColorsTileRenderer::PlacePanes() {
    colorsUsed.clear();
    const auto& colors = fourColorsTile->colors;
    for (std::size_t i = 0; i < colors.size(); i++) {
        for (const ColorTypes& one : allColors) {
            if (one.tileColorType != colors[i] || !one.goColor) continue;
            if (i < std::size(PaneTurns)) {
                for (const auto& part : {one.goColor, one.shadow, one.vfxGO}) {
                    if (part) Turn(part, PaneTurns[i]);
                }
            }
            Show(one.goColor, true);
            Show(one.shadow, true);
            colorsUsed.push_back(one);
        }
    }
}

void QP_FourColorsTileRenderer::OnDisable() {
    if (fourColorsTile)
        fourColorsTile->OnColorDestroyed.Remove(this, &QP_FourColorsTileRenderer::HandleOnColorDestroyed);
    QP_TileView::OnDisable();
}

void QP_FourColorsTileRenderer::OnDestroy() {
    if (auto* logic = Match3BoardGameLogic::Existing())
        logic->OnStartGame.Remove(this, &QP_FourColorsTileRenderer::HandleOnStartGame);
    QP_TileView::OnDestroy();
}

void QP_FourColorsTileRenderer::HandleOnStartGame() {
    Match3BoardGameLogic::Instance()->OnStartGame.Remove(this, &QP_FourColorsTileRenderer::HandleOnStartGame);
    Engine::After(this, DelayToAppear, [this] { ShowAll(); });
}

void QP_FourColorsTileRenderer::ShowAll() {
    if (Host()->ChildCount() > 0) Host()->Child(0)->SetActive(true);
    PlaySpawnAnimation();
}

Engine::SceneObject* QP_FourColorsTileRenderer::PaneOf(TileColorType color) const {
    const auto found = std::find_if(allColors.begin(), allColors.end(),
                                    [color](const ColorTypes& one) { return one.tileColorType == color; });
    return found == allColors.end() ? nullptr : static_cast<Engine::SceneObject*>(found->goColor);
}

void QP_FourColorsTileRenderer::HandleOnColorDestroyed(TileColorType color) {
    SoundManager::Play(SoundEvents::TILE_FOUR_COLORS_HIT);
    if (animator) animator->SetTrigger(fourColorsTile->colors.empty() ? "Complete" : "Shake");
    const auto pane = std::find_if(colorsUsed.begin(), colorsUsed.end(),
                                   [color](const ColorTypes& one) { return one.tileColorType == color; });
    if (pane == colorsUsed.end()) return;
    Show(pane->shadow, false);
    Show(pane->goColor, false);
    Show(pane->vfxGO, true);
}
