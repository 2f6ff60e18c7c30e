#pragma once

#include "core/Enumerations.h"
#include "core/UseFramework.h"
#include "engine/objects/Component.h"

// Each is dropped into a scene of one's own, to try one mechanism by hand. No game has them.

class AnimationEffect;
class EffectNode;

namespace Gemvale::Core::Data {

// The key F has the possible moves found anew.
class TestBoard : public Engine::Component {
public:
    void OnUpdate() override;

    BOOST_DESCRIBE_CLASS(TestBoard, (Engine::Component), (), (), ())
};

}  // namespace Gemvale::Core::Data

// The key N flies a tile along a curve to this object's parent.
class testanim : public Engine::Component {
public:
    Engine::Ref<DefaultTile> moveTile;
    float timeTravel = 0;

    void OnStart() override { pivot = Host()->Parent(); }
    void OnUpdate() override;

private:
    Engine::Ref<Engine::SceneObject> pivot;

    BOOST_DESCRIBE_CLASS(testanim, (Engine::Component), (moveTile, timeTravel), (), ())
};

// Writes an enumeration and a number as JSON, and reads them back.
class TestComponent4 : public Engine::Component {
public:
    TileMoveDirection moveDirection = TileMoveDirection::Left;
    TileMoveDirection moveDirectionDest = TileMoveDirection::Left;
    int a = 1;
    int b = 0;

    void OnStart() override;

    BOOST_DESCRIBE_CLASS(TestComponent4, (Engine::Component), (moveDirection, moveDirectionDest, a, b), (), ())
};

// Plays an effect on an object.
class TestEffectsManager : public Engine::Component {
public:
    static inline Engine::Ref<TestEffectsManager> instance;

    static void TestAnimationEffect();  // uses up the effect and the object
    static void TestEffectNode();       // on a copy

    Engine::Ref<AnimationEffect> testAnimationEffect;
    Engine::Ref<EffectNode> testEffectNode;
    Engine::Ref<Engine::SceneObject> testTransform;

    void OnCreate() override { instance = this; }

    BOOST_DESCRIBE_CLASS(TestEffectsManager, (Engine::Component), (testAnimationEffect, testEffectNode, testTransform),
                         (), ())
};

// Logs the record as which a goal is stored in a level file.
class TestFindCustomSerializer : public Engine::Component {
public:
    Engine::Ref<AbstractWinCondition> winCondition;

    void OnStart() override;

    BOOST_DESCRIBE_CLASS(TestFindCustomSerializer, (Engine::Component), (winCondition), (), ())
};
