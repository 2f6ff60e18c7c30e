#include "story/tasks/TaskView.h"

#include "engine/register/Register.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

REGISTER_CLASS(TaskView)

void TaskView::SetTask(const ::Task* value) {
    task = value ? std::optional(*value) : std::nullopt;
    if (taskDescription) taskDescription->SetContent(task ? task->Text() : "");
    if (taskImage) taskImage->SetSprite(task ? task->sprite() : nullptr);
    if (taskCost) taskCost->SetContent(task ? std::to_string(task->Cost()) : "");
    if (!task || !btnWithCost || !btnWithOutCost) return;
    btnWithCost->SetActive(task->Cost() > 0);
    btnWithOutCost->SetActive(task->Cost() <= 0);
}
