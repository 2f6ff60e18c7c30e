#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core {

// Plays an authored row of moves, each after its own wait, whenever the key Y is pressed.
class TestIAMovement : public Engine::Component {
public:
    enum class DelayType { NONE, TIME, NEXT_FRAME, NEXT_FIXED_UPDATE };
    BOOST_DESCRIBE_NESTED_ENUM(DelayType, NONE, TIME, NEXT_FRAME, NEXT_FIXED_UPDATE)

    struct IAMovementType {
        Engine::Vector2 tileToMove{0, 0};  // row and column
        TileMoveDirection direction = TileMoveDirection::Left;
        DelayType delayType = DelayType::NONE;
        float timeBeforeMove = 0;  // with TIME

        BOOST_DESCRIBE_CLASS(IAMovementType, (), (tileToMove, direction, delayType, timeBeforeMove), (), ())
    };

    std::vector<IAMovementType> movementsToExecute;

    void OnUpdate() override;

    Engine::Routine ExecuteMovesSequence();
    Engine::Routine ExecuteSingleMove(IAMovementType move);

    BOOST_DESCRIBE_CLASS(TestIAMovement, (Engine::Component), (movementsToExecute), (), ())
};

}  // namespace Gemvale::Core
