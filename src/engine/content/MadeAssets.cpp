#include "engine/content/MadeAssets.h"

#include "engine/Game.h"
#include "engine/objects/World.h"

namespace Engine::MadeAssets {
namespace {

// With whether it belongs to a scene.
std::map<Ref<Object>, bool>& Made() {
    static auto& made = *new std::map<Ref<Object>, bool>;
    return made;
}

void Free(bool all) {
    // From a list of its own: an asset may make or end others as it goes.
    for (const auto& [asset, ofScene] : std::map(Made())) {
        if ((all || ofScene) && Made().erase(asset)) delete asset.Readable();
    }
}

const Game::Reset forgetsMadeAssets([] { Free(true); });

}  // namespace

void Add(Asset* asset) {
    const Scene* scene = TheWorld().active;
    Made().emplace(asset, scene && !scene->Name().empty());
}

bool Remove(const Object* asset) {
    return Made().erase(asset) > 0;
}

void FreeThoseOfScene() {
    Free(false);
}

}  // namespace Engine::MadeAssets
