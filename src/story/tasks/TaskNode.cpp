#include "story/tasks/TaskNode.h"

#include "engine/register/Register.h"

REGISTER_CLASS(TaskNode)

void TaskNode::PlayImp(Engine::Action onComplete) {
    task.OnCompleted.Add(this, [this, onComplete = std::move(onComplete)](Task* paid) {
        paid->OnCompleted.RemoveAll(this);
        onComplete();
    });
}

bool TaskNode::Validate() {
    return SequenceBaseNode::Validate() && !task.id.empty() && !task.areaRef.empty() &&
           !task.todoSpriteRef.assetGUID.empty();
}
