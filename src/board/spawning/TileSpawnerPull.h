#pragma once

#include "core/Framework.h"
#include "services/Singleton.h"

namespace Gemvale::Core::Data {

// A place for spare tiles that outlasts the scenes. The spawners don't draw on it: they make each tile anew.
class TileSpawnerPull : public ::Singleton<TileSpawnerPull> {
public:
    TileList TilesPull;
    Engine::Ref<Engine::SceneObject> cachedTransform;

    void OnCreate() override;
    void InitPull() {}

    BOOST_DESCRIBE_CLASS(TileSpawnerPull, (::Singleton<TileSpawnerPull>), (TilesPull), (), ())
};

}  // namespace Gemvale::Core::Data
