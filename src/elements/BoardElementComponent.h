#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::BoardComponent {

// What shows, moves, scores or voices an element of the board.
class BoardElementComponent : public Engine::Component {
public:
    bool IsActive = false;

    void OnStart() override;

    virtual void Init(Engine::Object* element, bool forceInit);
    virtual void Enable(bool enable);  // switches its whole object
    virtual void RemoveComponent() {}

    Engine::Object* Owner() const;
    bool Initialized() const { return initialized; }

protected:
    // Mostly a board element; an effect or a wall for their own views.
    Engine::Ref<Engine::Object> owner;
    Engine::Ref<View> ownerView;
    bool initialized = false;

private:
    BOOST_DESCRIBE_CLASS(BoardElementComponent, (Engine::Component), (), (), ())
};

}  // namespace Gemvale::Core::BoardComponent
