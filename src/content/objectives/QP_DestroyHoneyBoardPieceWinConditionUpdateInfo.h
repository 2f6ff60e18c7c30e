#pragma once

#include "board/conditions/AbstractWinCondition.h"
#include "core/UseFramework.h"

// A layer of honey has gone. It counts at once: nothing flies to the display.
class QP_DestroyHoneyBoardPieceWinConditionUpdateInfo : public AbstractWinConditionUpdateInfo {
public:
    int objectivesUpdated = 0;
};
