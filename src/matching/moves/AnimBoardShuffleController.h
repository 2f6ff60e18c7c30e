#pragma once

#include "matching/moves/BoardShuffleController.h"

namespace Gemvale::Core::Finder {

// The tiles shrink away, change places unseen, and pop up again.
class AnimBoardShuffleController : public BoardShuffleController {
public:
    Engine::Routine WaitForReshuffle() override;
    Engine::Routine InCoroutine(ShuffleList shuffles) override;
    Engine::Routine OutCoroutine(ShuffleList shuffles) override;

private:
    BOOST_DESCRIBE_CLASS(AnimBoardShuffleController, (BoardShuffleController), (), (), ())
};

}  // namespace Gemvale::Core::Finder

namespace Gemvale::Core::Controller {

// Can have the tiles fly to one point and from there to their new cells.
class AnimatedBoardShuffleController : public BoardShuffleController {
public:
    float timeTravel = 0;
    float delayBetweenTravels = 0;
    Engine::Ref<Engine::SceneObject> toPosition;

    void ExecuteChangeAnimation(const ShuffleList& shuffles) override;

protected:
    Engine::Routine FlyTiles(ShuffleList shuffles);
    void Travel(DefaultTile* tile, Engine::Vector3 destination, Engine::Action onFinish);

private:
    BOOST_DESCRIBE_CLASS(AnimatedBoardShuffleController, (BoardShuffleController),
                         (timeTravel, delayBetweenTravels, toPosition), (), ())
};

}  // namespace Gemvale::Core::Controller
