#include "minigames/draganddrop/GiftMiniGame.h"

#include "engine/register/Register.h"
#include "flow/uikit/buttons/UIDrag.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(GiftMiniGame)

void GiftMiniGame::PrepareToShow() {
    DragAndDropMinigame::PrepareToShow();
    openBoxButton->SetActive(false);
}

Engine::SceneObject* GiftMiniGame::ItemTransformToHighlight() {
    if (openBoxButton->ActiveInHierarchy()) return openBoxButton;
    return TopmostImage();
}

void GiftMiniGame::OnImageDragBegin(UIDraggableImage* image) {
    image->Host()->SetLastSibling();
    SoundManager::Play(SoundEvents::MAP_REMOVE_PAPER);
}

void GiftMiniGame::OnAllImagesDragged(Engine::Action) {
    MonoBehaviorExtensions::DoAfterSeconds(this, 0.5f, [this] {
        SoundManager::Play(SoundEvents::MAP_OPEN_BOX);
        OpenBox();
    });
}

void GiftMiniGame::UIButtonClick_onAnyButtonClick(const std::string& id, UIButtonClick*) {
    if (id == "ClickToOpenBox") OpenBox();
}

void GiftMiniGame::OpenBox() {
    SubscribeToEvents(false);
    openBoxButton->SetActive(false);
    SetTrigger("Open");
    WinAfter(2.5f);
}
