#include "minigames/draganddrop/DragAndDropMinigame.h"

#include <algorithm>

#include "engine/register/Register.h"
#include "engine/tween/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "flow/uikit/buttons/UIDrag.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(DragAndDropMinigame)

namespace {

Engine::Tween FadeOut(UIDraggableImage* image, float seconds) {
    if (auto* group = image->Get<Engine::CanvasGroup>()) return Engine::Fade(group, 0, seconds);
    return Engine::Fade(image->Image(), 0, seconds);
}

}  // namespace

void DragAndDropMinigame::PrepareToShow() {
    const std::vector<UIDraggableImage*> images = GetAllInChildren<UIDraggableImage>(true);
    imagesToDrag.assign(images.begin(), images.end());
    EnableImages(false);
}

void DragAndDropMinigame::StartActivity() {
    EnableImages(true);
    for (UIDraggableImage* image : imagesToDrag) {
        image->OnImageDragBegin.Add(this, &DragAndDropMinigame::Grab);
        image->OnImageDragEnd.Add(this, &DragAndDropMinigame::Drop);
    }
}

void DragAndDropMinigame::EnableImages(bool enable) {
    for (UIDraggableImage* image : imagesToDrag) image->SetEnabled(enable);
}

void DragAndDropMinigame::Grab(UIDraggableImage* image, const Engine::Pointer&) {
    OnImageDragBegin(image);
}

void DragAndDropMinigame::Drop(UIDraggableImage* image, const Engine::Pointer&) {
    const bool isLast = ++draggedImagesCount >= ImagesToDragCount();
    image->Image()->SetCatchesPointer(false);
    if (isLast) EnableImages(false);
    OnImageDrop(image);

    const Engine::Action finish(this, [this, gone = Engine::Ref(image), isLast] {
        gone->Host()->SetActive(false);
        if (isLast && !IsOver()) OnAllImagesDragged({this, &MiniGameActivity::OnMinigameCompleted});
    });
    if (autoFadesWhenDropped) {
        FadeOut(image, autoFadeDuration).SetEase(autoFadeCurve).OnComplete(finish);
    } else {
        AnimateImageDrop(image, finish);
    }
}

void DragAndDropMinigame::OnImageDrop(UIDraggableImage*) {
    SoundManager::Play("UICustomizableItemPanelOut");
}

Engine::SceneObject* DragAndDropMinigame::TopmostImage() const {
    const auto last = std::find_if(imagesToDrag.rbegin(), imagesToDrag.rend(),
                                   [](const UIDraggableImage* image) { return image->ActiveAndEnabled(); });
    return last == imagesToDrag.rend() ? nullptr : (*last)->Host();
}
