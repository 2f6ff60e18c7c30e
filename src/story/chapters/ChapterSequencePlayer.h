#pragma once

#include <string_view>
#include <vector>

#include "sequences/SequencePlayer.h"

class TaskNode;

// Plays the day on the map. It knows the day's tasks, and writes the open nodes into the save game whenever they
// change, so that a restarted game goes on there.
class ChapterSequencePlayer : public SequencePlayer {
public:
    void Run(SequenceBaseGraph* graph, const Indices& nodesToStart = std::nullopt) override;

    // Both are 0 while no day is played.
    int GetDayTasksCount() const { return CurrentGraph() ? int(allTasks.size()) : 0; }
    int GetCompletedTasksCount() const { return CurrentGraph() ? int(completedTasks.size()) : 0; }
    std::vector<TaskNode*> GetOpenTasks() const;
    TaskNode* GetOpenTaskWithId(std::string_view ID) const;
    bool HasPayableTask() const;  // with the player's stars

    // Applies what outlives its day, of all days up to and including this one; -1 for the part takes the whole chapter.
    static void Simulate(int lastChapterToSimulate, int lastChapterBreakPart);

private:
    void OnNodePlayed(SequenceBaseNode* node, bool instanly) override;
    void OpenNodesModified() override;

    std::vector<Engine::Ref<TaskNode>> allTasks;
    std::vector<Engine::Ref<TaskNode>> completedTasks;

    BOOST_DESCRIBE_CLASS(ChapterSequencePlayer, (SequencePlayer), (), (), ())
};
