/*
 * Replaces the children of one scene object with copies of another's, each placed at the target's
 * position and named like its source.
 */
#include "board/grid/ReplaceChildren.h"

#include "engine/objects/Scene.h"

namespace Gemvale::Core {

void ReplaceChildren(Engine::SceneObject* target, const Engine::SceneObject* source) {
    // With the same object on both sides, the children would be destroyed before they could be
    // copied.
    if (target == source) return;
    // A copy of the list, because destroying children changes the target's own.
    const std::vector<Engine::SceneObject*> old = target->Children();
    for (auto child = old.rbegin(); child != old.rend(); ++child) Engine::DestroyNow(*child);
    for (const Engine::SceneObject* child : source->Children()) {
        Engine::SceneObject* copy = Engine::Instantiate(child, target);
        copy->SetName(child->Name());
        copy->SetPosition(target->Position());
    }
}

}  // namespace Gemvale::Core
