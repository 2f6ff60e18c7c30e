#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine

// One variant of an item, as the player can pick it.
class MapCustomizableItemButton : public Engine::Component {
public:
    // A label with the variant's name and price. All its parts are optional.
    struct EconomyObject {
        Engine::Ref<Engine::SceneObject> pivot;
        Engine::Ref<Engine::Text> name;
        Engine::Ref<Engine::Text> cost;

        BOOST_DESCRIBE_CLASS(EconomyObject, (), (pivot, name, cost), (), ())
    };

    Engine::Ref<Engine::Image> icon;

    // Also hides the labels.
    void SetSelectedMode(bool selected);
    void SetEconomyMode(int cost, const std::string& itemName);

private:
    Engine::Ref<Engine::SceneObject> bgSelected;
    Engine::Ref<Engine::SceneObject> economyPivot;
    EconomyObject free;
    EconomyObject nonFree;

    BOOST_DESCRIBE_CLASS(MapCustomizableItemButton, (Engine::Component), (icon), (),
                         (bgSelected, economyPivot, free, nonFree))
};
