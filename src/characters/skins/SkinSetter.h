#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Renderer;
class StateMachine;
}  // namespace Engine

class SkinData;

// Holds a character's body and exchanges it for another. The clips play on this object, so they go on meanwhile.
class SkinSetter : public Engine::Component {
public:
    // The body's first picture.
    Engine::Renderer* CurrentRenderer() const;

    void SetSkin(const SkinData* skinData);
    // The body's parts become children of this object; its root stays behind empty. None, and the old body stays, for a
    // skin without one.
    Engine::SceneObject* InstantiateSkin(const SkinData* skinData);

private:
    void Animate();

    Engine::Ref<Engine::Renderer> currentRenderer;
    Engine::Ref<SkinData> currentSkinData;
    Engine::Ref<Engine::StateMachine> animator;

    BOOST_DESCRIBE_CLASS(SkinSetter, (Engine::Component), (), (), (animator))
};
