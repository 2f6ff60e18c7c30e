#include "flow/uikit/IPhoneXTemplate.h"

#include "engine/objects/SceneObject.h"
#include "engine/register/Register.h"

REGISTER_CLASS(IPhoneXTemplate)
