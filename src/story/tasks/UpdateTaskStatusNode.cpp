#include "story/tasks/UpdateTaskStatusNode.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/register/Register.h"
#include "sequences/SequenceBaseGraph.h"
#include "story/chapters/CurrentChapter.h"
#include "story/chapters/SequenceLoaderNode.h"
#include "story/tasks/TaskNode.h"

REGISTER_CLASS(UpdateTaskStatusNode)

std::vector<TaskNode*> UpdateTaskStatusNode::FindTaskNodes(bool inputs) {
    const auto* cutScene = dynamic_cast<const SequenceGraph*>(Graph());
    auto* loader = cutScene ? dynamic_cast<SequenceLoaderNode*>(cutScene->source.Readable()) : nullptr;
    if (!loader) return {};
    std::vector<TaskNode*> found;
    const auto collect = [&](SequenceBaseNode* neighbour) {
        if (auto* task = dynamic_cast<TaskNode*>(neighbour)) found.push_back(task);
        return true;
    };
    if (inputs) {
        loader->IterateInputs(collect);
    } else {
        loader->IterateOutputs(collect);
    }
    return found;
}

Engine::Json UpdateTaskStatusNode::DescribeTask() const {
    return {{"taskName", taskNode->task.id},
            {"taskDay", CurrentChapter::Index()},
            {"chapterPart", CurrentChapter::Part()},
            {"taskStars", taskNode->task.Price()}};
}

bool UpdateTaskStatusNode::Validate() {
    return taskNode && std::ranges::count(GetCandidateNodes(), static_cast<TaskNode*>(taskNode)) > 0;
}
