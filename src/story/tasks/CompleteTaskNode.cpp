/*
 * Reports a "taskCompleted" event and then opens UITaskCompletedPopup, handing it the callback
 * that ends the node.
 */
#include "story/tasks/CompleteTaskNode.h"

#include <nlohmann/json.hpp>

#include "engine/register/Register.h"
#include "sequences/SequenceBaseGraph.h"
#include "sequences/SequencePlayer.h"
#include "story/items/CustomizeItemNode.h"
#include "story/map/MapFSM.h"
#include "story/popups/UITaskCompletedPopup.h"
#include "story/tasks/TaskNode.h"

REGISTER_CLASS(CompleteTaskNode)

std::string CompleteTaskNode::customizableItemRef() const {
    const MapFSM* map = MapFSM::Instance();
    const SequenceBaseGraph* cutScene = map ? map->animationsSequencePlayer->CurrentGraph() : nullptr;
    if (!cutScene) return {};
    const auto repairs = cutScene->NodesOf<CustomizeItemNode>();
    return repairs.empty() ? "" : repairs.front()->customizableItemRef;
}

void CompleteTaskNode::PlayImp(Engine::Action onComplete) {
    // With no task there is nothing to show, and completing at once keeps the sequence from
    // waiting.
    if (!taskNode) return onComplete();
    const Task& task = taskNode->task;
    Engine::Json parameters = DescribeTask();
    // Price rather than Cost, because Cost depends on the stars the player holds at the moment of
    // the call.
    parameters["resourceCostStars"] = task.Price();
    Player()->EnqueueEvent("taskCompleted", parameters);
    UITaskCompletedPopup::Show(&task, customizableItemRef(), std::move(onComplete));
}
