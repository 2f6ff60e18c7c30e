#pragma once

#include "core/Framework.h"

namespace Gemvale::Core {

// For what takes over a template: copies of the source's children, at the target's place, instead of its own.
void ReplaceChildren(Engine::SceneObject* target, const Engine::SceneObject* source);

}  // namespace Gemvale::Core
