#pragma once

#include "board/conditions/MoveLoseCondition.h"
#include "board/conditions/TimeLoseCondition.h"
#include "core/UseFramework.h"

// A number of moves, which can be tuned for each level. Where later boards have limits of their own, those stay.
class QP_MoveLoseCondition : public MoveLoseCondition {
public:
    void InitComponent() override;

    BOOST_DESCRIBE_CLASS(QP_MoveLoseCondition, (MoveLoseCondition), (), (), ())
};

// A number of seconds.
class QP_TimeLoseCondition : public TimeLoseCondition {
    BOOST_DESCRIBE_CLASS(QP_TimeLoseCondition, (TimeLoseCondition), (), (), ())
};
