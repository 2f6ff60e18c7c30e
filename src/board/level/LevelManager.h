#pragma once

#include <map>

#include "core/Framework.h"
#include "core/Singleton.h"
#include "engine/content/Resources.h"

namespace Gemvale::Core::Data {

// A level that is ready as a template, rather than as a level file.
class LevelConfig {
public:
    int id = 0;  // within its chapter
    Engine::Ref<Engine::SceneObject> prefabLevel;
    float maxScore = 0;

    BOOST_DESCRIBE_CLASS(LevelConfig, (), (id, prefabLevel, maxScore), (), ())
};

// The ready-made levels of a chapter.
class Levels : public Engine::Asset {
public:
    std::vector<LevelConfig> content;

    const LevelConfig* GetLevelInfo(int index) const;

    BOOST_DESCRIBE_CLASS(Levels, (Engine::Asset), (content), (), ())
};

// Finds levels that are kept as templates instead of level files.
class LevelManager : public Singleton<LevelManager> {
public:
    std::string LevelsPath = "VZ3Framework/Levels";
    std::string SetLevelsName = "Levels_";

    int CurrentLevel() const { return currentLevel; }
    void SetCurrentLevel(int value) { currentLevel = value; }
    int CurrentChapter() const { return currentChapter; }
    void SetCurrentChapter(int value) { currentChapter = value; }

    virtual Engine::SceneObject* LoadCurrentLevel();
    virtual Engine::SceneObject* LoadLevel(int chapter, int index);
    virtual void SetLevel(int chapter, int level);
    Engine::SceneObject* GetPrefab(int chapter, int index);

protected:
    std::map<int, Engine::Ref<Levels>> levels;
    int currentLevel = 0;
    int currentChapter = 0;

private:
    BOOST_DESCRIBE_CLASS(LevelManager, (Singleton<LevelManager>), (LevelsPath, SetLevelsName),
                         (currentLevel, currentChapter), ())
};

}  // namespace Gemvale::Core::Data
