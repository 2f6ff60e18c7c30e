/*
 * Runs a chain of steps in which each is the callback of the one before: AnimateIn, FillBar,
 * Leave, Exit. Show reads the day's counts once and stores them, with the animations, before the
 * popup is shown, because AnimateIn needs them. Leave compares the two counts to decide whether
 * AllTasksCompletedPopup comes before the end.
 */
#include "story/popups/UITaskCompletedPopup.h"

#include "engine/ui/Image.h"
#include "flow/popups/PopupManager.h"
#include "flow/uikit/UIAnimations.h"
#include "flow/uikit/UIProgressBar.h"
#include "services/sound/SoundManager.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/items/CustomizableItem.h"
#include "story/map/MapFSM.h"
#include "story/popups/AllTasksCompletedPopup.h"
#include "story/tasks/Task.h"
#include "story/tasks/TaskView.h"

REGISTER_CLASS(UITaskCompletedPopup, .Requires<UIAnimations>())

void UITaskCompletedPopup::Show(const Task* task, const std::string& customizableItemRef, Engine::Action onClose) {
    auto* popup = PopupManager::Create<UITaskCompletedPopup>("Map/TaskCompletedUIPopup");
    if (!popup) return onClose();
    const ChapterSequencePlayer* day = MapFSM::Instance()->chapterSequencePlayer;
    popup->completed = day->GetCompletedTasksCount();
    popup->count = day->GetDayTasksCount();
    popup->onClose = std::move(onClose);
    popup->uiAnim = popup->Get<UIAnimations>();
    popup->ShowTask(task, customizableItemRef);
    PopupManager::Instance()->Show(popup);
}

void UITaskCompletedPopup::ShowTask(const Task* task, const std::string& customizableItemRef) {
    auto* view = GetInChildren<TaskView>(true);
    view->SetTask(task);
    const CustomizableItem* item = CustomizableItem::Find(customizableItemRef);
    const CustomizableItemData* data = item ? item->Data() : nullptr;
    const bool wasChosen = data && data->HasMultipleSkins() && data->IsRepaired();
    // The item's preview is used only if it has several skins and is repaired; otherwise the
    // task's own picture is. If that is null, the image stays as SetTask left it.
    if (auto* picture = wasChosen ? item->GetSkinPreview(data->SelectedSkinIdx()) : task->spriteCompleted()) {
        view->taskImage->SetSprite(picture);
    }
}

// Also when it comes back from below another popup: there its steps were lost, and nothing else would end it.
void UITaskCompletedPopup::AnimateIn(Engine::Action onDone) {
    Popup::AnimateIn(std::move(onDone));
    SoundManager::Play(SoundEvents::UI_TASK_COMPLETE_ITEM);
    // The finished task is already counted, so the bar starts one lower: at 3 of 5 it begins at 2
    // and FillBar moves it to 3.
    GetInChildren<UIProgressBar>(true)->SetProgress(false, completed - 1, count);
    uiAnim->PlayShowAnimation({this, &UITaskCompletedPopup::FillBar});
}

void UITaskCompletedPopup::FillBar() {
    SoundManager::Play(SoundEvents::UI_TASK_COMPLETE_BAR);
    GetInChildren<UIProgressBar>(true)->SetProgress(true, completed, count, {this, &UITaskCompletedPopup::Leave});
}

void UITaskCompletedPopup::Leave() {
    // Stops the chain while another popup covers this one; AnimateIn starts it afresh on the
    // return.
    if (InBackground()) return;
    const Engine::Action exit(this, &UITaskCompletedPopup::Exit);
    if (completed != count) return uiAnim->PlayHideAnimation(exit);
    uiAnim->PlayAnimation("TaskToReward", [exit] { AllTasksCompletedPopup::Show(exit); });
}
