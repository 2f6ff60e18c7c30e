#include "story/hud/UITaskButtonHelper.h"

#include "engine/objects/Scene.h"
#include "engine/system/Settings.h"
#include "flow/popups/PopupManager.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/chapters/CurrentChapter.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(UITaskButtonHelper)

namespace {

constexpr int LastChapterWithHint = 1;
constexpr int ClicksOfABeginner = 3;
constexpr float WatchStep = 0.5f;

int Clicks() {
    return Engine::Settings::GetInt(UITaskButtonHelper::NTaskButtonInteractionsKey);
}

}  // namespace

void UITaskButtonHelper::OnStart() {
    if (CurrentChapter::Index() > LastChapterWithHint) return Engine::Destroy(this);
    MapFSM* map = MapFSM::Instance();
    map->fsm->OnStateChanged.Add(this, &UITaskButtonHelper::OnStateChanged);
    map->stateIdle.OnTaskButtonClicked.Add(this,
                                           [] { Engine::Settings::SetInt(NTaskButtonInteractionsKey, Clicks() + 1); });
    OnStateChanged(map->fsm, nullptr, map->fsm->currentState);
}

void UITaskButtonHelper::OnStateChanged(FSM*, FSM::StateI* previous, FSM::StateI* next) {
    if (previous == next) return;
    helperPivot->SetActive(false);
    waitCoroutine.Stop();

    MapFSM* map = MapFSM::Instance();
    const ChapterSequencePlayer* day = map->chapterSequencePlayer;
    // The very first task has a lesson of its own; and the map may have moved on a chapter since this started.
    const int chapter = CurrentChapter::Index();
    const bool isWanted = chapter <= LastChapterWithHint && (chapter > 0 || day->GetCompletedTasksCount() > 0);
    if (next == &map->stateIdle && isWanted && !day->GetOpenTasks().empty()) {
        waitCoroutine = Engine::StartRoutine(this, WatchIdleTime());
    }
}

Engine::Routine UITaskButtonHelper::WatchIdleTime() {
    float idleTime = 0;
    while (true) {
        co_await Engine::Seconds(WatchStep);
        idleTime = PopupManager::Instance()->IsShowingPopups() ? 0 : idleTime + WatchStep;
        helperPivot->SetActive(idleTime >=
                               (Clicks() > ClicksOfABeginner ? secondWaitTimeSeconds : firstWaitTimeSeconds));
    }
}
