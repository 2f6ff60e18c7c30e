#pragma once

#include <string>
#include <vector>

#include "engine/objects/Event.h"
#include "services/bundles/BundleAssets.h"

namespace Engine {
class Sprite;
}

// A job of the day that the player pays for with stars: mend the sign, clear the leaves.
class Task {
public:
    static constexpr const char* PointsOfInterestPivotName = "PointsOfInterest";
    static constexpr const char* StartingPointsPivotName = "StartingPoints";

    // The part of the map where a task lies: where people stand at first, and what they go to look at.
    struct AreaInfo {
        AreaInfo() = default;
        explicit AreaInfo(const Engine::SceneObject* root);

        std::vector<Engine::Ref<Engine::SceneObject>> startingPoints;
        std::vector<Engine::Ref<Engine::SceneObject>> pointsOfInterest;
        std::string name;
    };

    Engine::Event<Task*> OnCompleted;
    std::string areaRef;  // the unique id of its area's root
    std::string id;
    int cost = 0;  // unless the tuning tables name another
    AssetBundleAssetReference todoSpriteRef;
    AssetBundleAssetReference doneSpriteRef;  // may be empty

    int Price() const;  // as the tables say
    // What the player pays now. Once no level is left that could give a star, never more than there are: prices differ
    // between players and versions, and the story can always be finished.
    int Cost() const;
    Engine::Sprite* sprite() const;
    Engine::Sprite* spriteCompleted() const;
    std::string Text() const;

    bool CanBeCompleted() const;
    // Takes the stars and lets the story go on, which saves. Forced, it takes as many as there are.
    bool Complete(bool forced);

    BOOST_DESCRIBE_CLASS(Task, (), (areaRef, id, cost, todoSpriteRef, doneSpriteRef), (), ())
};
