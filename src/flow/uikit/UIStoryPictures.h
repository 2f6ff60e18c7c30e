#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Image;
class Sprite;
}  // namespace Engine

// A photo of the hotel in layers, each as the player has furnished it.
class UIChapterLayeredPhoto : public Engine::Component {
public:
    struct LayerInfo {
        Engine::Ref<Engine::SceneObject> layerPivot;  // its children are named by the looks: "0", "1", "2"
        std::string customizableItemData;             // the furniture's name in the save game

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
    // Set by the story.
    static std::function<bool()> isLastPartOfChapter;

    void OnStart() override;

private:
    Engine::Ref<Engine::Image> giftImage;
    Engine::Ref<Engine::Sprite> partGift;
    Engine::Ref<Engine::Sprite> chapterGift;

    BOOST_DESCRIBE_CLASS(UIImageGiftSetter, (Engine::Component), (), (), (giftImage, partGift, chapterGift))
};
