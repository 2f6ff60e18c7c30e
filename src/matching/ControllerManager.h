#pragma once

#include "core/Singleton.h"
#include "matching/AbstractController.h"

namespace Gemvale::Core::Controller {

// The level's controllers, in the order in which they are set up and looked for.
class ControllerManager : public Singleton<ControllerManager> {
public:
    std::vector<Engine::Ref<AbstractController>> controllers;

    void LoadControllers();
    void RegisterController(AbstractController* controller);
    void UnregisterController(AbstractController* controller);

    // The level's T; none outside a level. Never makes anything.
    template <class T>
    static T* Find() {
        return IsInstanceValid() ? Instance()->template GetController<T>() : nullptr;
    }
    // The first that is a T, or of a class that derives from it: so the game's own variants take their bases' place.
    template <class T>
    T* GetController() const {
        for (const auto& controller : controllers) {
            if (!controller) continue;
            if (T* found = Engine::As<T>(controller)) return found;
        }
        return nullptr;
    }

private:
    BOOST_DESCRIBE_CLASS(ControllerManager, (Singleton<ControllerManager>), (controllers), (), ())
};

}  // namespace Gemvale::Core::Controller
