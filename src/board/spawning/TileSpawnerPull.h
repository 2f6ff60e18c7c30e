#pragma once

#include "core/Framework.h"
#include "services/Singleton.h"

namespace Gemvale::Core::Data {

// Keeps spare tiles from one scene to the next.
class TileSpawnerPull : public ::Singleton<TileSpawnerPull> {
public:
    TileList TilesPull;
    Engine::Ref<Engine::SceneObject> cachedTransform;

    void OnCreate() override;
    void InitPull() {}

    BOOST_DESCRIBE_CLASS(TileSpawnerPull, (::Singleton<TileSpawnerPull>), (TilesPull), (), ())
};

}  // namespace Gemvale::Core::Data
