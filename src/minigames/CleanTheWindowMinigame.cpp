#include "minigames/CleanTheWindowMinigame.h"

#include "engine/drawing/Camera.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Rect.h"
#include "flow/uikit/UIAnimations.h"
#include "services/sound/SoundEvents.h"
#include "services/sound/SoundManager.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(CleanImage, .Requires<Engine::Rect>())
REGISTER_CLASS(CleanTheWindowMinigame)

namespace {

constexpr std::size_t CellsToWin = 4;
constexpr float DabDistance = 0.08f;  // the most between two prints of the brush

int CellOf(float position, int cells) {
    return int(std::clamp((position + 0.5f) * float(cells), 0.0f, float(cells - 1)));
}

}  // namespace

void CleanImage::OnPointerDown(const Engine::Pointer& pointer) {
    if (currentPointerId) return;
    currentPointerId = pointer->id;
    OnDrag(pointer);
}

void CleanImage::OnDrag(const Engine::Pointer& pointer) {
    if (currentPointerId != pointer->id) return;
    const Engine::Vector3 world = MapFSM::Instance()->uiCamera->ScreenToWorld({pointer->position, 0});
    onDrag({Engine::Vector2(Host()->PointToLocal(world)) / Get<Engine::Rect>()->Size(), 0});
}

void CleanImage::OnPointerUp(const Engine::Pointer& pointer) {
    if (!pointer->dragging) OnEndDrag(pointer);
}

void CleanImage::OnEndDrag(const Engine::Pointer& pointer) {
    if (currentPointerId != pointer->id) return;
    currentPointerId.reset();
    onDragEnd();
}

void CleanTheWindowMinigame::PrepareToShow() {
    Get<UIAnimations>()->PlayShowAnimation();
    cloth->SetActive(false);
    cleanCamera->SetEnabled(false);
    cleanCamera->SetClearScreen(true);
    cleanCamera->SetBackground({0, 0, 0, 0});
    cleanCamera->Render();
}

void CleanTheWindowMinigame::StartActivity() {
    cleanCamera->SetClearScreen(false);
    cleanCamera->SetEnabled(true);
    cleanImage->onDrag.Add(this, &CleanTheWindowMinigame::OnImageDrag);
    cleanImage->onDragEnd.Add(this, &CleanTheWindowMinigame::OnImageDragEnd);
}

void CleanTheWindowMinigame::EndActivity() {
    Get<UIAnimations>()->PlayHideAnimation();
}

// The brush grows and shrinks with the panel; a camera doesn't by itself.
void CleanTheWindowMinigame::OnLateUpdate() {
    cleanCamera->SetOrthographicSize(cleanPencil->Parent()->Scale().y / 2);
}

void CleanTheWindowMinigame::OnImageDrag(Engine::Vector3 position) {
    if (IsOver()) return;
    if (std::exchange(dragEnded, false)) {
        SoundManager::Play(SoundEvents::WINDOW_CLEAN);
    } else {
        DrawStrokeTo(position);
    }
    ShowHint(false);
    cleanPencil->SetLocalPosition(position);
    cloth->SetLocalPosition(position * Engine::Vector3(cleanImage->Get<Engine::Rect>()->Size(), 0));
    cloth->SetActive(true);
    cleanPortion.set(CellOf(position.y, checkH) * checkW + CellOf(position.x, checkW));
}

// A quick hand would leave a row of dots.
void CleanTheWindowMinigame::DrawStrokeTo(Engine::Vector3 position) {
    const Engine::Vector3 from = cleanPencil->LocalPosition();
    const int dabs = int(std::ceil(glm::distance(from, position) / DabDistance));
    for (int dab = 1; dab < dabs; dab++) {
        cleanPencil->SetLocalPosition(glm::mix(from, position, float(dab) / float(dabs)));
        cleanCamera->Render();
    }
}

void CleanTheWindowMinigame::OnImageDragEnd() {
    dragEnded = true;
    cloth->SetActive(false);
    if (IsOver() || cleanPortion.count() < CellsToWin) return;
    // From beyond the glass it would not reach the far corner.
    cleanPencil->SetLocalPosition(glm::clamp(cleanPencil->LocalPosition(), -0.5f, 0.5f));
    Engine::ScaleTo(cleanPencil, 7, 3);
    OnMinigameCompleted();
}
