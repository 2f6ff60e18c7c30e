#pragma once

#include <set>
#include <vector>

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

class Task;

// The places on the screen where cards announce the new tasks of a day.
class MapTasks : public Engine::Component {
public:
    // The card stays until the next phrase has been read; the callback runs when it has flown out again.
    void ShowTask(const Task& task, Engine::Action onDone = {});

private:
    int TakeSlot();

    Engine::Ref<Engine::SceneObject> tasksOrigin;  // where the cards come from and go to
    Engine::Ref<Engine::SceneObject> taskInfoPrefab;
    std::vector<Engine::Ref<Engine::SceneObject>> taskPivots;
    std::set<int> usedPivots;

    BOOST_DESCRIBE_CLASS(MapTasks, (Engine::Component), (), (), (tasksOrigin, taskInfoPrefab, taskPivots))
};
