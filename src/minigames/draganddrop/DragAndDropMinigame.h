#pragma once

#include <vector>

#include "engine/input/Pointer.h"
#include "engine/objects/Callback.h"
#include "engine/tween/Curve.h"
#include "minigames/MiniGameActivity.h"

class UIDraggableImage;

// A game of clearing things away: every draggable picture below it has to be taken off its place. Wherever one is let
// go, it fades and is gone; after the last one the game plays its ending.
class DragAndDropMinigame : public MiniGameActivity {
public:
    bool autoFadesWhenDropped = true;
    float autoFadeDuration = 0.3f;
    Engine::Curve autoFadeCurve = Engine::Curve::Of(Engine::Ease::InQuad);

    int DraggedImagesCount() const { return draggedImagesCount; }
    int ImagesToDragCount() const { return int(imagesToDrag.size()); }

    void PrepareToShow() override;
    void StartActivity() override;

protected:
    virtual void OnImageDragBegin(UIDraggableImage* /*image*/) {}
    virtual void OnImageDrop(UIDraggableImage* image);
    // In place of the fade, where that is switched off.
    virtual void AnimateImageDrop(UIDraggableImage* /*image*/, Engine::Action onDone) { onDone(); }
    // The ending. Calling back wins the game.
    virtual void OnAllImagesDragged(Engine::Action onDone) = 0;

    // The last picture that can still be taken, or none.
    Engine::SceneObject* TopmostImage() const;

    std::vector<Engine::Ref<UIDraggableImage>> imagesToDrag;

private:
    void Grab(UIDraggableImage* image, const Engine::Pointer& pointer);
    void Drop(UIDraggableImage* image, const Engine::Pointer& pointer);
    void EnableImages(bool enable);

    int draggedImagesCount = 0;

    BOOST_DESCRIBE_CLASS(DragAndDropMinigame, (MiniGameActivity),
                         (autoFadesWhenDropped, autoFadeDuration, autoFadeCurve), (), ())
};
