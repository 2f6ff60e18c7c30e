/*
 * Lists the open tasks as buttons and plays the payment for the one that is tapped. A tap leads to
 * GameLoopPopup when the task can't be completed, to a download when bundles are needed, and
 * otherwise to Pay. Pay blocks further taps, FlyStars sends one star for each unit of the cost,
 * and Finish tells the listeners and closes. The savegame's star count is only read here; the
 * falling counter is for show.
 */
#include "story/popups/TasksPopup.h"

#include "effects/FlyingObject.h"
#include "engine/objects/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "flow/dialogs/DialogManager.h"
#include "flow/popups/IngameDownloadPopup.h"
#include "flow/popups/MainUIAnimations.h"
#include "flow/popups/PopupButton.h"
#include "flow/popups/PopupManager.h"
#include "flow/popups/level/GameLoopPopup.h"
#include "flow/uikit/UIProgressBar.h"
#include "flow/uikit/UIStars.h"
#include "services/GameObjectExtensions2.h"
#include "services/bundles/AssetBundleDownloader.h"
#include "services/sound/SoundManager.h"
#include "services/state/Savegame.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/chapters/CurrentChapter.h"
#include "story/map/MapFSM.h"
#include "story/tasks/TaskNode.h"
#include "story/tasks/TaskView.h"

REGISTER_CLASS(TasksPopup)

namespace {

constexpr float TimeBeforeFirstStar = 0.1f;
constexpr float BurstBeforeLanding = 0.1f;
constexpr float TimeAfterLastStar = 0.85f;

// The child of this name, or else the object itself.
Engine::SceneObject* PartOf(Engine::SceneObject* object, std::string_view name) {
    Engine::SceneObject* part = TransformExtensions::FindRecursively(object, name);
    return part ? part : object;
}

}  // namespace

void TasksPopup::Show(Engine::Callback<const std::string&> onTaskCompleted, Engine::Action onClose) {
    auto* popup = PopupManager::Create<TasksPopup>("Map/TasksPopup");
    if (!popup) return onClose();
    popup->onTaskCompleted.Add(popup, std::move(onTaskCompleted));
    // Of the ways out in this class, only the "close" button hands this on to Close; Finish and
    // the way through GameLoopPopup close without it.
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
}

void TasksPopup::OnCreate() {
    _chapterSequencePlayer = MapFSM::Instance()->chapterSequencePlayer;
    ShowChapter();
    AddRows();
}

void TasksPopup::ShowChapter() {
    dayText->SetContent(CurrentChapter::Title());
    if (const ChapterData* chapter = CurrentChapter::Data()) CurrentChapter::ShowPicture(chapter->startImage, dayImage);
    chapterPartText->Host()->SetActive(CurrentChapter::Index() > 0);
    chapterPartText->SetContent(CurrentChapter::Label());
}

void TasksPopup::AddRows() {
    // Set before the rows are made, since the template's id is the prefix that taps are checked
    // against and that RowOf puts back.
    taskButton = taskButtonTemplate->GetInChildren<PopupButton>(true);
    for (TaskNode* node : _chapterSequencePlayer->GetOpenTasks()) {
        // The copy is as inactive as its template, and is switched on only after its name, id and
        // task are set.
        Engine::SceneObject* row = Engine::Instantiate(taskButtonTemplate, taskButtonTemplate->Parent());
        auto* button = row->GetInChildren<PopupButton>(true);
        button->Host()->SetName("BtnTask" + node->task.id);  // lessons point at it by this name
        button->id += node->task.id;
        row->GetInChildren<TaskView>(true)->SetTask(&node->task);
        row->SetActive(true);
    }
}

void TasksPopup::OnStart() {
    PopupManager::Instance()->OnFrontPopupchanged.Add(this, &TasksPopup::OnFrontPopupChanged);
    // Called once by hand, because the event tells only of later changes.
    OnFrontPopupChanged(this);
    GetInChildren<UIProgressBar>(true)->SetProgress(false, _chapterSequencePlayer->GetCompletedTasksCount(),
                                                    _chapterSequencePlayer->GetDayTasksCount());
}

// A lesson that points into the list must not lose it.
void TasksPopup::OnFrontPopupChanged(Popup*) {
    const DialogManager* dialogs = DialogManager::Instance();
    closeOnBackgroundClicked = !dialogs || !dialogs->ActiveAndEnabled();
}

void TasksPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    // Once a payment has begun this also stops "close", so the popup stays until Finish.
    if (clickBlocked) return;
    if (buttonTag == "close") return Close(onClose);
    if (!buttonTag.starts_with(taskButton->id)) return;

    // What follows the prefix is the task's id: with a template id of "task_", the tag "task_12"
    // gives "12".
    const std::string taskId = buttonTag.substr(taskButton->id.size());
    const TaskNode* node = _chapterSequencePlayer->GetOpenTaskWithId(taskId);
    if (!node) return;
    // This popup stays open below GameLoopPopup, and closes only when that one calls back.
    if (!node->task.CanBeCompleted()) return GameLoopPopup::Show({this, [this] { Close(); }});
    if (!AssetBundleDownloader::Instance().IsBundleDownloadRequired()) return Pay(taskId);
    // The id is captured by value, as the download may end after this method has returned. If it
    // fails nothing happens, and clickBlocked is still false, so the player can tap again.
    const auto onDownloaded = [this, taskId](bool success) {
        if (success) Pay(taskId);
    };
    IngameDownloadPopup::Show({this, onDownloaded});
}

TaskView* TasksPopup::RowOf(const std::string& taskId) const {
    for (PopupButton* button : GetAllInChildren<PopupButton>()) {
        if (button->id == taskButton->id + taskId) return button->GetInParents<TaskView>();
    }
    return nullptr;
}

// Looks the task up again, because a download may lie between the tap and this call.
void TasksPopup::Pay(const std::string& taskId) {
    const TaskNode* node = _chapterSequencePlayer->GetOpenTaskWithId(taskId);
    if (!node) return;
    clickBlocked = true;
    // A task that costs nothing has no stars to fly, so it is finished at once.
    if (node->task.Cost() <= 0) return Finish(taskId);
    // A popup loses its own routines whenever another one covers it.
    Engine::StartRoutine(PopupManager::Instance(), FlyStars(this, taskId, node->task.Cost()));
}

// Static, with its arguments by value, because it runs on PopupManager and may outlive the popup.
// That is why self is tested again after the waits.
Engine::Routine TasksPopup::FlyStars(Engine::Ref<TasksPopup> self, std::string taskId, int cost) {
    // Also true when the popup is gone, or else the routine would wait forever.
    const auto isInFront = [self] { return !self || (self->state == State::Idle && !self->InBackground()); };
    co_await Engine::Seconds(TimeBeforeFirstStar);
    co_await Engine::Until(isInFront);

    const Engine::Ref<UIStars> counter = MapFSM::Instance()->mainUIAnimations->GetInChildren<UIStars>(true);
    const int owned = Savegame::Current().starsCount;
    // Set before the first star leaves, since every landing counts it down and the wait below ends
    // at zero.
    if (self) self->starsToLand = cost;
    // With 5 stars owned and a cost of 3, the counter shows 4, 3, 2. There is no delay after the
    // last star, because the wait for the landings follows.
    for (int sent = 1; sent <= cost && self; sent++) {
        counter->SetStars(owned - sent);
        self->SendStar(PartOf(counter->Host(), "Icon"), self->RowOf(taskId));
        if (sent < cost) co_await Engine::Seconds(self->starsDelay);
    }
    co_await Engine::Until([self] { return !self || self->starsToLand == 0; });
    co_await Engine::Seconds(TimeAfterLastStar);
    co_await Engine::Until(isInFront);
    if (self) self->Finish(taskId);
}

void TasksPopup::SendStar(Engine::SceneObject* from, TaskView* row) {
    FlyingObject* star = Engine::Instantiate(starEffect, Host());
    // The counter hangs on another canvas, further from the camera.
    star->Host()->SetPosition({from->Position().x, from->Position().y, Host()->Position().z});
    SoundManager::Play(SoundEvents::UI_TASK_PANEL_STAR_ANIMATION);
    // Each landing lowers the shared count and writes it as the row's price: a cost of 3 becomes
    // 2, 1, 0.
    const auto land = [this, price = row->taskCost] { price->SetContent(std::to_string(--starsToLand)); };
    star->DoFlyAnimation(PartOf(row->btnWithCost, "Star"), {this, land}, true);
    Engine::After(star, star->flyDuration - BurstBeforeLanding,
                  [star, burst = starParticleEffect] { Engine::Instantiate(burst, star->Host()); });
}

// The listeners run before Close, so the popup is still there when they hear of the task.
void TasksPopup::Finish(const std::string& taskId) {
    onTaskCompleted(taskId);
    Close();
}
