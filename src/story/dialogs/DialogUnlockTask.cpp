/*
 * Announces a task during a cut-scene: normal play shows its card and queues the analytics event,
 * while instant play queues the event only on a skip.
 */
#include "story/dialogs/DialogUnlockTask.h"

#include <nlohmann/json.hpp>

#include "engine/objects/Scene.h"
#include "sequences/SequencePlayer.h"
#include "story/tasks/MapTasks.h"
#include "story/tasks/TaskNode.h"

REGISTER_CLASS(DialogUnlockTask)

std::vector<TaskNode*> DialogUnlockTask::GetCandidateNodes() {
    auto following = FindTaskNodes(false);
    // The second search counts only when the first found nothing.
    return following.empty() ? FindTaskNodes(true) : following;
}

void DialogUnlockTask::PlayImp(Engine::Action onComplete) {
    auto* cards = Engine::FindFirst<MapTasks>();
    if (taskNode && cards) cards->ShowTask(taskNode->task);
    SetTaskAvailable();
    // Completes right away, without waiting for the card.
    onComplete();
}

// Who skips has still got the task now; who resumes a saved game got it back then.
void DialogUnlockTask::PlayInstantlyImp() {
    if (skip) SetTaskAvailable();
}

void DialogUnlockTask::SetTaskAvailable() const {
    SequencePlayer* player = Player();
    if (taskNode && player) player->EnqueueEvent("taskStarted", DescribeTask());
}
