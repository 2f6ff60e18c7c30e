#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "services/bundles/BundleAssets.h"

namespace Engine {
class Image;
class Sprite;
}  // namespace Engine

// A photo of the hotel in layers, each as the player has furnished it.
class UIChapterLayeredPhoto : public Engine::Component {
public:
    // An item in the picture, shown with the look that the player chose.
    struct LayerInfo {
        Engine::Ref<Engine::SceneObject> layerPivot;  // its children are named by the looks: "0", "1", "2"
        AssetBundleAssetReference customizableItemData;

        BOOST_DESCRIBE_CLASS(LayerInfo, (), (layerPivot, customizableItemData), (), ())
    };

    void OnStart() override;

private:
    std::vector<LayerInfo> layers;

    BOOST_DESCRIBE_CLASS(UIChapterLayeredPhoto, (Engine::Component), (), (), (layers))
};

// The gift that waits at the end of the day: a larger one when it is the chapter's last.
class UIImageGiftSetter : public Engine::Component {
public:
    void OnStart() override;

private:
    Engine::Ref<Engine::Image> giftImage;
    Engine::Ref<Engine::Sprite> partGift;
    Engine::Ref<Engine::Sprite> chapterGift;

    BOOST_DESCRIBE_CLASS(UIImageGiftSetter, (Engine::Component), (), (), (giftImage, partGift, chapterGift))
};

// The portrait of one of the two who keep the player company at this point of the story; nothing while there is nobody.
class GameCompanionImageSetter : public Engine::Component {
public:
    enum class CompanionType { Main, Secondary };
    BOOST_DESCRIBE_NESTED_ENUM(CompanionType, Main, Secondary)

    void OnStart() override;

private:
    CompanionType companionType = CompanionType::Main;

    BOOST_DESCRIBE_CLASS(GameCompanionImageSetter, (Engine::Component), (), (), (companionType))
};
