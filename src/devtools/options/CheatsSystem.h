#pragma once

#include <memory>

#include "engine/objects/Component.h"

class AbstractCheatsContainer;

// Gives the debug panel the options of the scene that is shown, and a level its overlay when it asks for one. A debug
// build makes one at its start, together with the panel; in others it ends itself.
class CheatsSystem : public Engine::Component {
public:
    // None for a scene without options.
    static std::shared_ptr<AbstractCheatsContainer> ContainerForScene(const std::string& sceneName);

    AbstractCheatsContainer* CurrentContainer() const { return currentContiner.get(); }
    void SetCurrentContainer(std::shared_ptr<AbstractCheatsContainer> value);

    void OnCreate() override;
    void OnUpdate() override;

private:
    void Init();

    std::shared_ptr<AbstractCheatsContainer> currentContiner;

    BOOST_DESCRIBE_CLASS(CheatsSystem, (Engine::Component), (), (), ())
};
