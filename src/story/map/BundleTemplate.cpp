#include "story/map/BundleTemplate.h"

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"

// Right after the scene's managers have been made known.
REGISTER_CLASS(BundleTemplate, .Order(-900))

void BundleTemplate::OnCreate() {
    const auto* original = LoadReferenced<Engine::Template>(source);
    if (!original) return Engine::Log::Warning("No bundle has brought " + source.assetGUID);
    Engine::Instantiate(original, Host());
}
