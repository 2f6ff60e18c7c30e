#pragma once

#include "sequences/SequenceBaseNode.h"
#include "story/tasks/Task.h"

// Holds the day up until its task is paid for. A replay passes over it without paying again.
class TaskNode : public SequenceBaseNode {
public:
    Task task;

    bool Validate() override;

protected:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(TaskNode, (SequenceBaseNode), (task), (), ())
};
