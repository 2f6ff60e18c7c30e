#include "minigames/draganddrop/NewspaperStackMinigame.h"

#include "engine/register/Register.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "flow/uikit/buttons/UIDrag.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(NewspaperStackMinigame)

void NewspaperStackMinigame::PrepareToShow() {
    DragAndDropMinigame::PrepareToShow();
    const std::vector<UIDraggableImage*> papers = newspaperStack->GetAllInChildren<UIDraggableImage>();
    pendingNewspapers.assign(papers.begin(), papers.end());
}

void NewspaperStackMinigame::StartActivity() {
    DragAndDropMinigame::StartActivity();
    for (UIDraggableImage* paper : pendingNewspapers) paper->SetEnabled(false);
    EnableNextNewsPaper();
}

Engine::SceneObject* NewspaperStackMinigame::ItemTransformToHighlight() {
    return currentNewspaper ? currentNewspaper->Host() : nullptr;
}

void NewspaperStackMinigame::EnableNextNewsPaper() {
    if (pendingNewspapers.empty()) return;
    currentNewspaper = pendingNewspapers.back();
    pendingNewspapers.pop_back();
    currentNewspaper->SetEnabled(true);
}

void NewspaperStackMinigame::OnImageDragBegin(UIDraggableImage*) {
    SoundManager::Play(SoundEvents::DRAG_PAPER);
}

void NewspaperStackMinigame::OnImageDrop(UIDraggableImage* image) {
    DragAndDropMinigame::OnImageDrop(image);
    EnableNextNewsPaper();
}

void NewspaperStackMinigame::OnAllImagesDragged(Engine::Action onDone) {
    Engine::PunchScale(picture->Host(), {0.1f, 0.1f, 0}, 0.7f, 1, 1).OnComplete(std::move(onDone));
}
