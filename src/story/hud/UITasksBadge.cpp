#include "story/hud/UITasksBadge.h"

#include "engine/animation/StateMachine.h"
#include "flow/popups/PopupManager.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/map/MapFSM.h"
#include "story/popups/TasksPopup.h"

REGISTER_CLASS(UITasksBadge)

namespace {

constexpr float EntryDelay = 0.8f;

}  // namespace

void UITasksBadge::OnStart() {
    PopupManager* popups = PopupManager::Instance();
    popups->OnPopupShow.Add(this, &UITasksBadge::OnPopupShow);
    popups->OnPopupHide.Add(this, &UITasksBadge::OnPopupHide);
}

void UITasksBadge::OnPopupShow(Popup* popup) {
    auto* tasks = Engine::As<TasksPopup>(popup);
    if (tasks) tasks->onTaskCompleted.Add(this, [this](const std::string&) { UpdateBadge(); });
}

void UITasksBadge::OnPopupHide(Popup* popup) {
    if (auto* tasks = Engine::As<TasksPopup>(popup)) tasks->onTaskCompleted.RemoveAll(this);
}

void UITasksBadge::UpdateBadge() {
    auto* machine = GetInParents<Engine::StateMachine>();
    const bool isPayable = MapFSM::Instance()->chapterSequencePlayer->HasPayableTask();
    machine->SetBool("Payable", isPayable);
    if (isPayable) Engine::After(machine, EntryDelay, [machine] { machine->SetTrigger("Entry"); });
}
