#pragma once

#include "board/conditions/AbstractLoseCondition.h"

namespace Gemvale::Core::Data::Condition {

// A number of moves. They count also while it is paused.
class AbstractMoveLoseCondition : public AbstractLoseCondition {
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
    void InitWith(AbstractLoseCondition* other) override;
    // For OnNotMatchesFound, in a level that is lost when its last row has come into view.
    void HandleOnNotMatchesFound();

protected:
    int movesLeft = 0;

private:
    BOOST_DESCRIBE_CLASS(AbstractMoveLoseCondition, (AbstractLoseCondition),
                         (MovesLeft, SetMovesLeft, MaxMoves, CheckMoves), (movesLeft), ())
};

// The ordinary limit: what is left of it becomes a bonus, and more can be bought.
class MoveLoseCondition : public AbstractMoveLoseCondition {
    BOOST_DESCRIBE_CLASS(MoveLoseCondition, (AbstractMoveLoseCondition), (), (), ())
};

// The limit of levels in which something has to be rescued.
class RescueLoseCondition : public AbstractMoveLoseCondition {
public:
    void DoWin() override;

    BOOST_DESCRIBE_CLASS(RescueLoseCondition, (AbstractMoveLoseCondition), (), (), ())
};

}  // namespace Gemvale::Core::Data::Condition
