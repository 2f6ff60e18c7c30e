#include "story/dialogs/DialogUnlockTask.h"

#include <nlohmann/json.hpp>

#include "engine/objects/Scene.h"
#include "sequences/SequencePlayer.h"
#include "services/outside/Analytics.h"
#include "services/state/PellwynBlackboard.h"
#include "story/tasks/MapTasks.h"
#include "story/tasks/TaskNode.h"

REGISTER_CLASS(DialogUnlockTask)

std::vector<TaskNode*> DialogUnlockTask::GetCandidateNodes() {
    auto following = FindTaskNodes(false);
    return following.empty() ? FindTaskNodes(true) : following;
}

void DialogUnlockTask::PlayImp(Engine::Action onComplete) {
    auto* cards = Engine::FindFirst<MapTasks>();
    if (taskNode && cards) cards->ShowTask(taskNode->task);
    SetTaskAvailable();
    onComplete();
}

// Who skips has still got the task now; who resumes a saved game got it back then.
void DialogUnlockTask::PlayInstantlyImp() {
    if (skip) SetTaskAvailable();
}

void DialogUnlockTask::SetTaskAvailable() const {
    SequencePlayer* player = Player();
    if (!taskNode || !player) return;
    const Savegame& savegame = PellwynBlackboard::Instance()->savegame;
    const Engine::Json parameters{{"taskName", taskNode->task.id},
                                  {"taskDay", savegame.currentChapter},
                                  {"chapterPart", savegame.currentChapterPart},
                                  {"taskStars", taskNode->task.Cost()}};
    player->EnqueueAction([parameters] { Analytics::LogEvent("taskStarted", parameters); });
}
