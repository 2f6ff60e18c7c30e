#pragma once

#include <optional>

#include "engine/objects/Component.h"
#include "story/tasks/Task.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine

// Shows one task, as a row of a popup or on a card.
class TaskView : public Engine::Component {
public:
    Engine::Ref<Engine::Text> taskDescription;
    Engine::Ref<Engine::Text> taskCost;  // optional, like the two buttons
    Engine::Ref<Engine::Image> taskImage;
    Engine::Ref<Engine::SceneObject> btnWithCost;
    Engine::Ref<Engine::SceneObject> btnWithOutCost;

    // A copy to read from, or none. A task is paid for at its node.
    const ::Task* Task() const { return task ? &*task : nullptr; }
    void SetTask(const ::Task* value);

private:
    std::optional<::Task> task;

    BOOST_DESCRIBE_CLASS(TaskView, (Engine::Component),
                         (taskDescription, taskCost, taskImage, btnWithCost, btnWithOutCost), (), ())
};
