#pragma once

#include "core/UseFramework.h"
#include "matching/moves/BoardShuffleController.h"

// A board without moves: its tiles shrink away in a puff, and grow again in their new places.
class QP_BoardShuffleController : public BoardShuffleController {
public:
    Engine::Ref<Engine::SceneObject> prefabEffectReshuffle;
    int minNumParticles = 5;
    int maxNumParticles = 10;  // never reached

    Engine::Routine InCoroutine(ShuffleList shuffles) override;
    Engine::Routine OutCoroutine(ShuffleList shuffles) override;

private:
    void EmitAt(Engine::Vector3 position);

    Engine::Ref<Engine::SceneObject> effectReshuffle;

    BOOST_DESCRIBE_CLASS(QP_BoardShuffleController, (BoardShuffleController),
                         (prefabEffectReshuffle, minNumParticles, maxNumParticles), (), ())
};
