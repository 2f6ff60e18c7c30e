#pragma once

#include "core/Framework.h"

namespace Gemvale::Core::Data::Condition {

// Gives a goal or a limit copies of another one's children in place of its own.
void ReplaceChildren(Engine::SceneObject* target, const Engine::SceneObject* source);

}  // namespace Gemvale::Core::Data::Condition
