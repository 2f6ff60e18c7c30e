#pragma once

#include <string>

#include "story/tasks/UpdateTaskStatusNode.h"

// Shows that the task before its cut-scene is done, and waits until the player has seen it.
class CompleteTaskNode : public UpdateTaskStatusNode {
public:
    std::vector<TaskNode*> GetCandidateNodes() override { return FindTaskNodes(true); }
    // The unique id of the first item that the running cut-scene repairs; empty when there is none.
    std::string customizableItemRef() const;

protected:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(CompleteTaskNode, (UpdateTaskStatusNode), (), (), ())
};
