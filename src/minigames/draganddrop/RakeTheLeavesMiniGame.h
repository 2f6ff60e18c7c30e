/*
 * Declares a drag-and-drop minigame that hints at the topmost image and overrides just the start
 * of a drag and the ending, leaving drops to the base class.
 */
#pragma once

#include "minigames/draganddrop/DragAndDropMinigame.h"

// Drifts of leaves with a visiting card under them.
class RakeTheLeavesMiniGame : public DragAndDropMinigame {
public:
    Engine::Ref<Engine::SceneObject> visitCard;

    Engine::SceneObject* ItemTransformToHighlight() override { return TopmostImage(); }

protected:
    void OnImageDragBegin(UIDraggableImage* image) override;
    void OnAllImagesDragged(Engine::Action onDone) override;

    BOOST_DESCRIBE_CLASS(RakeTheLeavesMiniGame, (DragAndDropMinigame), (visitCard), (), ())
};
