/*
 * Answers each state of the map's machine with a routine: idle spends stars or starts a level,
 * edit picks a variant, and a sequence is watched in a loop. The routines wait, look up what is on
 * the screen and press it, so a popup that isn't there is simply passed over. A change of state
 * stops the routine in stateCoroutine. Skipping a mini-game runs in a routine of its own, and
 * suscribedToSequence keeps the loop from starting a second one.
 */
#include "devtools/automation/UIAutomationMapPlayer.h"

#include <algorithm>

#include "devtools/automation/BotHand.h"
#include "devtools/automation/DialogManagerAutoplayer.h"
#include "engine/objects/Scene.h"
#include "engine/system/Random.h"
#include "engine/ui/TextInput.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "minigames/MiniGameActivity.h"
#include "minigames/MiniGamesUI.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/dialogs/DialogSelectOptionsPopup.h"
#include "story/edit/MapOptionSelector.h"
#include "story/map/MapFSM.h"
#include "story/popups/AllTasksCompletedPopup.h"
#include "story/popups/NamePiggyPopup.h"
#include "story/popups/TasksPopup.h"
#include "story/popups/UIEndOfDayPopup.h"
#include "story/popups/UITaskCompletedPopup.h"
#include "story/tasks/TaskNode.h"
#include "story/tasks/TaskView.h"

REGISTER_CLASS(UIAutomationMapPlayer)

using Engine::Seconds;

namespace {

bool ReleaseOnMap(std::string_view name) {
    return BotHand::Release(Engine::Find("MapUI"), name);
}

// Both kinds of option begin with Random, and go on with the first, the second, the third.
template <class Option>
bool ReleaseOneOf(const Engine::Component* panel, Option option) {
    if (!panel) return false;
    const auto buttons = panel->GetAllInChildren<UIButtonClick>();
    const int count = int(buttons.size());
    // An empty list must end here, or the index below would be -1.
    if (count == 0) return false;
    // An option beyond the list takes the last button: OptionC with 2 buttons gives min(3, 2) - 1
    // = 1.
    const int chosen = option == Option::Random ? Engine::Random::Int(0, count) : std::min(int(option), count) - 1;
    return BotHand::Release(buttons[chosen]);
}

// Its id; empty when the stars suffice for none.
std::string FirstAffordableTask() {
    // The order of the open tasks decides, not their price.
    for (const TaskNode* node : MapFSM::Instance()->chapterSequencePlayer->GetOpenTasks()) {
        if (node->task.CanBeCompleted()) return node->task.id;
    }
    return {};
}

void ReleaseRowOf(const std::string& taskId) {
    const auto* list = Engine::FindFirst<TasksPopup>();
    if (!list) return;
    for (const TaskView* row : list->GetAllInChildren<TaskView>()) {
        // Rows are matched by id, and a row without a task is passed over. If none matches,
        // nothing is pressed.
        if (row->Task() && row->Task()->id == taskId) BotHand::ReleaseIn(row->Host());
    }
}

// A missing popup costs no time, so the cut-scene loop can try one after another. With 0 seconds
// it is closed at once, but the pause of 2 seconds still follows.
Engine::Routine CloseAfter(Engine::Ref<Popup> popup, float seconds) {
    if (!popup) co_return;
    if (seconds > 0) co_await Seconds(seconds);
    if (popup) popup->OnPopupPanelButtonClick("close");
    co_await Seconds(2);
}

Engine::Routine NamePiglet(Engine::Ref<NamePiggyPopup> popup) {
    if (!popup) co_return;
    co_await Seconds(3);
    // Tested anew after each wait, since the popup can close in between.
    if (popup) popup->inputField->SetContent("RoboPig");
    co_await Seconds(3);
    if (popup) popup->OnPopupPanelButtonClick("ok");
    co_await Seconds(5);
}

}  // namespace

void UIAutomationMapPlayer::SetConfig(const UIAutomationConfig& config) {
    skipTasks = config.skipTasks;
    ciSelector = config.customizableItemSelector;
    dialogOption = config.dialogueOption;
}

void UIAutomationMapPlayer::OnEnable() {
    // OnDisable may have stopped the routine that would have cleared this, and then no mini-game
    // would be taken up again.
    suscribedToSequence = false;
    if (const MapFSM* map = MapFSM::Instance()) {
        map->fsm->OnStateChanged.Add(this, &UIAutomationMapPlayer::OnStateChanged);
        // The map may already be in its state, and no event would come for that.
        OnStateChanged(map->fsm, nullptr, map->fsm->currentState);
    }
    Host()->GetOrAdd<DialogManagerAutoplayer>()->autoplay = true;
}

void UIAutomationMapPlayer::OnDisable() {
    // Also ends the mini-game routines, which stateCoroutine doesn't hold.
    Engine::StopAllRoutines(this);
    if (const MapFSM* map = MapFSM::Instance()) map->fsm->OnStateChanged.RemoveAll(this);
}

void UIAutomationMapPlayer::OnStateChanged(FSM* machine, FSM::StateI*, FSM::StateI* state) {
    stateCoroutine.Stop();
    const MapFSM* map = machine->Get<MapFSM>();
    if (state == &map->stateSequence) stateCoroutine = Engine::StartRoutine(this, WatchCutScene());
    if (state == &map->stateIdle) stateCoroutine = Engine::StartRoutine(this, SpendStarsOrPlay());
    if (state == &map->stateEdit) stateCoroutine = Engine::StartRoutine(this, ChooseVariant());
}

Engine::Routine UIAutomationMapPlayer::SpendStarsOrPlay() {
    co_await Seconds(3);
    // A task list left open is closed first, so that both ways below start from the map itself.
    co_await CloseAfter(Engine::FindFirst<TasksPopup>(), 0);
    // Skipped tasks look like unaffordable ones: the id stays empty and the bot goes into the next
    // level.
    const std::string task = skipTasks ? "" : FirstAffordableTask();
    if (!ReleaseOnMap(task.empty() ? "BtnPlay" : "BtnTasks")) co_return;
    // Gives the popup behind the pressed button time to open before it is searched.
    co_await Seconds(2);
    if (task.empty()) {
        BotHand::ReleaseInFrontPopup("ButtonPlay");
    } else {
        ReleaseRowOf(task);
    }
}

Engine::Routine UIAutomationMapPlayer::ChooseVariant() {
    co_await Seconds(2);
    ReleaseOneOf(Engine::FindFirst<MapOptionSelector>(), ciSelector);
    co_await Seconds(2);
    // Pressed even if there was no variant to choose, so that the bot still tries to leave the
    // edit state.
    ReleaseOnMap("BtnDone");
}

Engine::Routine UIAutomationMapPlayer::WatchCutScene() {
    while (true) {
        // The loop has no end of its own and runs until a state change or OnDisable stops it.
        // Every other step can return at once, so without this wait it would spin without giving
        // the frame back.
        co_await Seconds(3);
        co_await AnswerQuestion();
        ListenToMiniGame();
        co_await CloseAfter(Engine::FindFirst<UIEndOfDayPopup>(), 3);
        // This popup is not closed here, only given time.
        if (Engine::FindFirst<UITaskCompletedPopup>()) co_await Seconds(4);
        co_await CloseAfter(Engine::FindFirst<AllTasksCompletedPopup>(), 5);
        co_await NamePiglet(Engine::FindFirst<NamePiggyPopup>());
    }
}

Engine::Routine UIAutomationMapPlayer::AnswerQuestion() {
    const Engine::Ref question = Engine::FindFirst<DialogSelectOptionsPopup>();
    if (!question) co_return;
    co_await Seconds(2);
    ReleaseOneOf(question, dialogOption);
    co_await Seconds(2);
}

void UIAutomationMapPlayer::ListenToMiniGame() {
    auto* panel = suscribedToSequence ? nullptr : Engine::FindFirst<MiniGamesUI>();
    if (!panel || !panel->minigame || panel->IsHiding()) return;
    // Set before anything is started, because the loop comes by again while the mini-game is still
    // being handled.
    suscribedToSequence = true;
    panel->minigame->canBeSkipped = true;
    const auto skip = [this, panel = Engine::Ref(panel)] { Engine::StartRoutine(this, WaitForSkipMiniGame(panel)); };
    // In the intro the skip waits until the sequence graph is completed; otherwise it starts now.
    if (!panel->IsInIntro()) return skip();
    panel->minigame->Player()->OnSequenceGraphCompleted.Add(this, [skip](auto*, auto*) { skip(); });
}

Engine::Routine UIAutomationMapPlayer::WaitForSkipMiniGame(Engine::Ref<MiniGamesUI> panel) {
    if (!panel || !panel->Host()->ActiveInHierarchy() || !suscribedToSequence) co_return;
    // Later graphs of the same player must not start this routine again.
    panel->minigame->Player()->OnSequenceGraphCompleted.RemoveAll(this);
    co_await Seconds(2);
    // The game may have begun without the button before the bot looked, and it is hidden while somebody talks.
    const auto isOpen = [panel] { return panel && panel->Host()->ActiveInHierarchy(); };
    // The panel can close during any of the waits, so it is tested before each use.
    if (isOpen()) panel->skipButton->Host()->SetActive(true);
    while (isOpen() && !panel->skipButton->Host()->ActiveInHierarchy()) co_await Engine::NextFrame();
    if (isOpen()) panel->skipButton->OnPointerUp({});
    // Time for the panel to go away. Were the flag cleared at once, the loop could take up the
    // same mini-game again.
    co_await Seconds(4);
    suscribedToSequence = false;
}
