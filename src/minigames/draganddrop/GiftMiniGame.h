#pragma once

#include "minigames/draganddrop/DragAndDropMinigame.h"

// A parcel: when all its paper is torn off, the box opens.
class GiftMiniGame : public DragAndDropMinigame {
public:
    Engine::Ref<Engine::SceneObject> openBoxButton;

    void PrepareToShow() override;
    Engine::SceneObject* ItemTransformToHighlight() override;
    void UIButtonClick_onAnyButtonClick(const std::string& id, UIButtonClick* button) override;

protected:
    void OnImageDragBegin(UIDraggableImage* image) override;
    void OnImageDrop(UIDraggableImage*) override {}
    void OnAllImagesDragged(Engine::Action onDone) override;

private:
    void OpenBox();

    BOOST_DESCRIBE_CLASS(GiftMiniGame, (DragAndDropMinigame), (openBoxButton), (), ())
};
