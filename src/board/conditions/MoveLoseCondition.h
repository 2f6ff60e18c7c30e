#pragma once

#include "board/conditions/AbstractLoseCondition.h"

namespace Gemvale::Core::Data::Condition {

// A number of moves. They count also while it is paused.
class MoveLoseCondition : public AbstractLoseCondition {
public:
    float MaxMoves = 3;
    bool CheckMoves = true;

    int MovesLeft() const { return movesLeft; }
    void SetMovesLeft(int value) { movesLeft = value; }

    void InitComponent() override;
    bool Check() override;
    void NewMove() override;
    std::string GetLoseCondTypeDescription() override;
    int GetLoseCondLeft() override;
    void UpdateCondition(int condition) override;
    void DoWin() override;

protected:
    int movesLeft = 0;

private:
    BOOST_DESCRIBE_CLASS(MoveLoseCondition, (AbstractLoseCondition), (MovesLeft, SetMovesLeft, MaxMoves, CheckMoves),
                         (movesLeft), ())
};

// The limit of levels in which something has to be rescued.
class RescueLoseCondition : public MoveLoseCondition {
    BOOST_DESCRIBE_CLASS(RescueLoseCondition, (MoveLoseCondition), (), (), ())
};

}  // namespace Gemvale::Core::Data::Condition
