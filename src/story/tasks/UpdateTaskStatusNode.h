#pragma once

#include <vector>

#include "sequences/SequenceBaseNode.h"

class TaskNode;

// A node of a cut-scene that tells the player of a task beside it in the day: the one that was done, or a new one.
class UpdateTaskStatusNode : public SequenceBaseNode {
public:
    Engine::Ref<TaskNode> taskNode;

    // The tasks that it may name.
    virtual std::vector<TaskNode*> GetCandidateNodes() = 0;
    // The tasks right before, or right behind, the node that plays its cut-scene.
    std::vector<TaskNode*> FindTaskNodes(bool inputs);
    bool Validate() override;

protected:
    // What the analytics are told of its task, which must be set.
    Engine::Json DescribeTask() const;

    BOOST_DESCRIBE_CLASS(UpdateTaskStatusNode, (SequenceBaseNode), (taskNode), (), ())
};
