#include "elements/Score.h"

#include "engine/register/Register.h"

namespace Gemvale::Core::BoardComponent {

REGISTER_CLASS(Score)

void Score::AddScore() {
    OnScoreAdded(this, score);
}

}  // namespace Gemvale::Core::BoardComponent
