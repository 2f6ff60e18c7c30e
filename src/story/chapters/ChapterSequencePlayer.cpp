/*
 * Adds task keeping and saving to the plain sequence player. Run collects the day's tasks,
 * OnNodePlayed notes the finished ones, and each change of the open nodes is written to the save
 * game at once.
 */
#include "story/chapters/ChapterSequencePlayer.h"

#include <algorithm>

#include "engine/register/Register.h"
#include "services/state/Savegame.h"
#include "story/tasks/TaskNode.h"

REGISTER_CLASS(ChapterSequencePlayer)

void ChapterSequencePlayer::Run(SequenceBaseGraph* graph, const Indices& nodesToStart) {
    const std::vector<TaskNode*> tasks = graph->NodesOf<TaskNode>();
    allTasks.assign(tasks.begin(), tasks.end());
    // Both lists are set before the base class runs the graph, so a task played during that call
    // is counted and not wiped.
    completedTasks.clear();
    SequencePlayer::Run(graph, nodesToStart);
}

std::vector<TaskNode*> ChapterSequencePlayer::GetOpenTasks() const {
    std::vector<TaskNode*> tasks;
    for (SequenceBaseNode* node : OpenNodes()) {
        // Open nodes of other kinds fail the cast and are left out.
        if (auto* task = dynamic_cast<TaskNode*>(node)) tasks.push_back(task);
    }
    return tasks;
}

TaskNode* ChapterSequencePlayer::GetOpenTaskWithId(std::string_view ID) const {
    for (TaskNode* node : GetOpenTasks()) {
        if (node->task.id == ID) return node;
    }
    return nullptr;
}

bool ChapterSequencePlayer::HasPayableTask() const {
    return std::ranges::any_of(GetOpenTasks(), [](const TaskNode* node) { return node->task.CanBeCompleted(); });
}

void ChapterSequencePlayer::Simulate(int lastChapterToSimulate, int lastChapterBreakPart) {
    for (int chapter = 0; chapter <= lastChapterToSimulate; chapter++) {
        // A chapter ends at its first day that can't be loaded. Arguments 2 and 1 take all of
        // chapters 0 and 1, then days 0 and 1 of chapter 2.
        for (int part = 0; const DayGraph* day = DayGraph::Load(chapter, part); part++) {
            for (SequenceBaseNode* node : day->NodesOf()) node->Simulate();
            if (chapter == lastChapterToSimulate && part == lastChapterBreakPart) return;
        }
    }
}

void ChapterSequencePlayer::OnNodePlayed(SequenceBaseNode* node, bool) {
    if (auto* task = dynamic_cast<TaskNode*>(node)) completedTasks.push_back(task);
}

void ChapterSequencePlayer::OpenNodesModified() {
    std::vector<std::string> ids;
    for (const SequenceBaseNode* node : OpenNodes()) ids.push_back(node->NodeGuid());
    Savegame& savegame = Savegame::Current();
    savegame.SetOpenNodesIDs(std::move(ids));
    savegame.Save();
}
