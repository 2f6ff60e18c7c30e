#pragma once

#include "minigames/draganddrop/DragAndDropMinigame.h"

namespace Engine {
class Image;
}

// A stack of newspapers with a picture under it. Only the top one can be taken.
class NewspaperStackMinigame : public DragAndDropMinigame {
public:
    Engine::Ref<Engine::Image> picture;
    Engine::Ref<Engine::SceneObject> newspaperStack;

    void PrepareToShow() override;
    void StartActivity() override;
    Engine::SceneObject* ItemTransformToHighlight() override;

protected:
    void OnImageDragBegin(UIDraggableImage* image) override;
    void OnImageDrop(UIDraggableImage* image) override;
    void OnAllImagesDragged(Engine::Action onDone) override;

private:
    void EnableNextNewsPaper();

    Engine::Ref<UIDraggableImage> currentNewspaper;
    std::vector<Engine::Ref<UIDraggableImage>> pendingNewspapers;  // the top one last

    BOOST_DESCRIBE_CLASS(NewspaperStackMinigame, (DragAndDropMinigame), (picture, newspaperStack), (), ())
};
