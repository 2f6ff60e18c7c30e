#pragma once

#include "minigames/draganddrop/DragAndDropMinigame.h"

namespace Engine {
class Image;
}

// A locked chest and its keys. Whichever key is tried third is the one that fits.
class OpenChestMiniGame : public DragAndDropMinigame {
public:
    float endMiniGameDelay = 2;
    Engine::Ref<Engine::Image> keyInLock;  // takes the look of the key that is tried

    void StartActivity() override;
    Engine::SceneObject* ItemTransformToHighlight() override;

protected:
    void OnImageDragBegin(UIDraggableImage* image) override;
    void OnImageDrop(UIDraggableImage* image) override;
    void OnAllImagesDragged(Engine::Action onDone) override;

private:
    int keyIdx = 0;

    BOOST_DESCRIBE_CLASS(OpenChestMiniGame, (DragAndDropMinigame), (endMiniGameDelay, keyInLock), (), ())
};
