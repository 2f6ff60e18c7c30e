#pragma once

#include "board/level/LevelLoader.h"
#include "core/UseFramework.h"

// Loads the level that the player has reached.
class QP_LevelLoader : public LevelLoader {
public:
    Engine::SceneObject* LoadLevel() override { return GetCurrentLevel(); }

    Engine::SceneObject* GetCurrentLevel();

private:
    BOOST_DESCRIBE_CLASS(QP_LevelLoader, (LevelLoader), (), (), ())
};
