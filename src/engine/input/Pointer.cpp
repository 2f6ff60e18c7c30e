#include "engine/input/Pointer.h"

#include "engine/objects/Event.h"

namespace Engine {

void DeliverTo(SceneObject* object, const Pointer& pointer, void (*deliver)(Component*, const Pointer&)) {
    // A handler may destroy itself, its object, or the others.
    std::vector<Ref<Component>> components(object->Components().begin(), object->Components().end());
    for (const Ref<Component>& component : components) {
        if (!component || !component->ActiveAndEnabled()) continue;
        try {
            deliver(component, pointer);
        } catch (...) {
            LogCurrentException(component.Readable());
        }
    }
}

}  // namespace Engine
