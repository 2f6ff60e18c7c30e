/*
 * Passes the component's host object to KeepAcrossScenes when it is created.
 */
#include "core/Persistent.h"

#include "engine/objects/Scene.h"

namespace Gemvale::Core::Utils {

REGISTER_CLASS(Persistent, .Single())

void Persistent::OnCreate() {
    Engine::KeepAcrossScenes(Host());
}

}  // namespace Gemvale::Core::Utils
