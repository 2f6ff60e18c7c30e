#pragma once

#include <vector>

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"

class EffectsManager;

// One step of an authored effect, such as a flight, a turn or a wait. Steps form a tree, which runs on one object.
class EffectNode : public Engine::Component {
public:
    virtual void Init(EffectsManager* value);
    // Calls onStart first, and onFinish once when its work is over, which can be inside this call.
    virtual void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) = 0;
    // Makes it last so many times as long, for good: each run has a tree of its own.
    virtual void SetSpeedBased(float /*ratio*/) {}

protected:
    Engine::Ref<EffectsManager> owner;

    BOOST_DESCRIBE_CLASS(EffectNode, (Engine::Component), (), (), ())
};

// A step made of others. Those whose own object is switched off are left out.
class EffectListNode : public EffectNode {
public:
    std::vector<Engine::Ref<EffectNode>> childrenEffects;

    void Init(EffectsManager* value) override;
    void SetSpeedBased(float ratio) override;

protected:
    std::vector<Engine::Ref<EffectNode>> ActiveChildren() const;

    BOOST_DESCRIBE_CLASS(EffectListNode, (EffectNode), (childrenEffects), (), ())
};

// One after the other.
class SequenceNode : public EffectListNode {
public:
    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;

private:
    static Engine::Routine Run(Engine::Ref<SequenceNode> self, Engine::Ref<Engine::SceneObject> effectItem,
                               Engine::Action onFinish);

    BOOST_DESCRIBE_CLASS(SequenceNode, (EffectListNode), (), (), ())
};

// All at once; it ends with the last of them.
class ParallelNode : public EffectListNode {
public:
    void Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) override;

private:
    static Engine::Routine Run(Engine::Ref<ParallelNode> self, Engine::Ref<Engine::SceneObject> effectItem,
                               Engine::Action onFinish);

    BOOST_DESCRIBE_CLASS(ParallelNode, (EffectListNode), (), (), ())
};
