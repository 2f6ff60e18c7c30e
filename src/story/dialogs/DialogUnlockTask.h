#pragma once

#include "story/tasks/UpdateTaskStatusNode.h"

// Announces a new task: its card flies in, and stays until the next line has been read.
class DialogUnlockTask : public UpdateTaskStatusNode {
public:
    std::vector<TaskNode*> GetCandidateNodes() override;
    // Tells the analytics, when the cut-scene has ended.
    void SetTaskAvailable() const;

protected:
    void PlayImp(Engine::Action onComplete) override;
    void PlayInstantlyImp() override;

    BOOST_DESCRIBE_CLASS(DialogUnlockTask, (UpdateTaskStatusNode), (), (), ())
};
