/*
 * Runs the chest's keys through the base class's drag and drop, with a counter of drops that picks
 * both the sound and the animation trigger for each try.
 */
#include "minigames/draganddrop/OpenChestMiniGame.h"

#include "engine/register/Register.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "flow/uikit/buttons/UIDrag.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(OpenChestMiniGame)

namespace {

constexpr int WrongKeys = 2;

}  // namespace

void OpenChestMiniGame::StartActivity() {
    DragAndDropMinigame::StartActivity();
    SetTrigger("KeysEntry");
}

Engine::SceneObject* OpenChestMiniGame::ItemTransformToHighlight() {
    for (const UIDraggableImage* key : imagesToDrag) {
        // Skips keys that are switched off, so the hint falls on the first one still active.
        if (key->Host()->ActiveSelf()) return key->Host();
    }
    return nullptr;
}

void OpenChestMiniGame::OnImageDragBegin(UIDraggableImage* image) {
    if (auto* canvas = image->Get<Engine::Canvas>()) canvas->SetOrder(canvas->Order() + 1);
}

void OpenChestMiniGame::OnImageDrop(UIDraggableImage* image) {
    DragAndDropMinigame::OnImageDrop(image);
    // Read before the increment below: drops 0 and 1 sound like tries, drop 2 like success, with
    // triggers TryOpen_0 to TryOpen_2.
    SoundManager::Play(keyIdx < WrongKeys ? SoundEvents::KEY_TRY : SoundEvents::KEY_SUCCESS);
    if (keyInLock) keyInLock->SetSprite(image->Image()->Sprite());
    SetTrigger("TryOpen_" + std::to_string(keyIdx++));
}

void OpenChestMiniGame::OnAllImagesDragged(Engine::Action onDone) {
    MonoBehaviorExtensions::DoAfterSeconds(this, endMiniGameDelay, std::move(onDone));
}
