#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "story/chapters/ChapterData.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine

// The picture on the loading screen: any that the player has seen of the story so far, or one of the stock.
class LoadingStoryPicture : public Engine::Component {
public:
    enum class ImageTypeToLoad { DefaultImages, StartPicture, GraphUnlockedImage, Selfie };

    // Those of the cut-scenes of this chapter that lie behind the player.
    static std::vector<ChapterData::ImageData> UnlockedImages(int chapterIdx);

    void OnCreate() override;
    void OnStart() override;

private:
    struct Choice {
        ImageTypeToLoad type = ImageTypeToLoad::DefaultImages;
        ChapterData::ImageData image;
    };

    Choice Choose() const;
    void ShowCopyOf(const Engine::SceneObject* source);

    Engine::Ref<Engine::SceneObject> selfiePivot;
    Engine::Ref<Engine::Image> selfieImage;
    Engine::Ref<Engine::SceneObject> startPicturePivot;  // also for all other sprites; templates are put beside it
    Engine::Ref<Engine::Image> startPictureImage;
    Engine::Ref<Engine::Text> photoDescription;
    std::vector<ChapterData::ImageData> defaultImages;

    BOOST_DESCRIBE_CLASS(LoadingStoryPicture, (Engine::Component), (), (),
                         (selfiePivot, selfieImage, startPicturePivot, startPictureImage, photoDescription,
                          defaultImages))
};
