#include "content/objectives/QP_LoseConditions.h"

#include "engine/register/Register.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(QP_MoveLoseCondition)
REGISTER_CLASS(QP_TimeLoseCondition)

void QP_MoveLoseCondition::InitComponent() {
    MaxMoves =
        float(TweaksSystemPellwynExtensions::GetLoadedLevelIntValue(TweaksSystem::Instance(), "Moves", int(MaxMoves)));
    MoveLoseCondition::InitComponent();
}
