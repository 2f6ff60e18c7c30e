#pragma once

#include <string>

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "story/items/CustomizableItemData.h"

namespace Engine {
class Sprite;
}

// A thing of the hotel that is a ruin until the story repairs it, and then shows the variant that the player chose. One
// with several variants can be changed afterwards by a long press.
class CustomizableItem : public Engine::Component {
public:
    // The one on the object with this unique id, or none.
    static CustomizableItem* Find(const std::string& uniqueId);

    Engine::Event<CustomizableItem*> OnCustomized;   // a new choice stands, and is built
    Engine::Ref<Engine::SceneObject> rendererPivot;  // holds the model
    AssetBundleAssetReference dataRef;

    // None when it can't be loaded; the item is empty then.
    CustomizableItemData* Data() const;
    Engine::Sprite* GetSkinPreview(int skinIndex) const;

    // The variant that is shown, which need not be the saved one; -1 is the ruin.
    int DisplayingRendererIdx() const { return displayingRendererIdx; }
    // Only shows it.
    void UpdateSkin(int skinIdx);
    // Shows it, pays, saves, and builds it up at the first repair. When the coins don't suffice nothing happens, and
    // nobody is called.
    void SelectSkin(int skinIdx, bool animated, Engine::Action onComplete = {}, bool ignoreCost = false,
                    bool playAlwaysBuildAnimation = false);
    // Lets its model be pressed, if there is something to change.
    void AddInteractionComponents();

    void OnCreate() override;
    void OnStart() override { AddInteractionComponents(); }

private:
    void LoadSkin(int skinIdx);
    float PlayBuildAnimation();

    Engine::Ref<Engine::SceneObject> currentRenderer;
    int displayingRendererIdx = -1;

    BOOST_DESCRIBE_CLASS(CustomizableItem, (Engine::Component), (dataRef), (), ())
};
