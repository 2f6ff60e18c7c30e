#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Data {

// Gives the level controller its level. The game has a loader of its own, which knows how far the player has come.
class LevelLoader : public Engine::Component {
public:
    // Builds a level from the text of a level file; set by those who know the format. None when it can't be read.
    static inline Engine::SceneObject* (*BuildLevel)(const std::string& text, Engine::SceneObject* parent) = nullptr;

    std::string levelPath;  // a file of the disk, for when there is no asset
    Engine::Ref<Engine::TextAsset> levelAsset;

    virtual Engine::SceneObject* LoadLevel();

    BOOST_DESCRIBE_CLASS(LevelLoader, (Engine::Component), (levelPath, levelAsset), (), ())
};

}  // namespace Gemvale::Core::Data
