#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/register/Register.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine
class CustomizableItem;
class MapCustomizableItemButton;
class UIButtonClick;

// The row of an item's variants, one in each of its children. A tap shows that variant on the map and in the notes.
class MapOptionSelector : public Engine::Component {
public:
    Engine::Event<MapOptionSelector*> OnOptionChanged;  // after every tap

    CustomizableItem* CItem() const;
    void SetCItem(CustomizableItem* value);
    void UpdateSelector();
    void HideEconomyLabels();

    void OnCreate() override;
    void OnDisable() override { RemoveOptions(); }

private:
    void OnButton(const std::string& tag, UIButtonClick* button);
    void Select(int skinIdx);
    void RemoveOptions();
    std::string TextKey(int skinIdx) const;

    Engine::Ref<MapCustomizableItemButton> buttonTemplatePrefab;
    Engine::Ref<Engine::SceneObject> goNotesCost;
    Engine::Ref<Engine::Text> notesPrice;
    Engine::Ref<Engine::Text> notesItemTitle;
    Engine::Ref<Engine::Text> notesItemLongDescription;
    Engine::Ref<Engine::Image> notesItemImage;

    Engine::Ref<CustomizableItem> cItem;
    std::vector<Engine::Ref<MapCustomizableItemButton>> options;  // by variant

    BOOST_DESCRIBE_CLASS(MapOptionSelector, (Engine::Component), (), (),
                         (buttonTemplatePrefab, goNotesCost, notesPrice, notesItemTitle, notesItemLongDescription,
                          notesItemImage))
};
