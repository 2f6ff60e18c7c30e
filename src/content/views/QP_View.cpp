/*
 * Registers the view's class and cuts the running shockwave tween short.
 */
#include "content/views/QP_View.h"

#include "engine/register/Register.h"

REGISTER_CLASS(QP_View)

void QP_View::KillShockwave() {
    shockWaveTween.Kill();
}
