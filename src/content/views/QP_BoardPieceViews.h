#pragma once

#include "content/views/QP_View.h"
#include "elements/Match3BoardPiece.h"

// The floor of a cell. It is clear until the board is shown, lights up below tiles that a goal wants, and flashes under
// large matches.
class QP_DefaultBoardPieceView : public QP_View, public IObjectiveMarker {
public:
    Engine::Ref<Engine::Sprite> otherPicture;  // of every other cell
    // Laid on the floor where tiles don't fall down, and turned their way. It is drawn pointing up.
    Engine::Ref<Engine::SceneObject> currentPrefab;
    Engine::Colour HitColor{1, 1, 1, 1};

    void Init(Engine::Object* element, bool forceInit) override;
    void TurnTileDestroyed() override;
    void TurnOnObjective() override;
    void TurnOffObjective() override;
    virtual void EnableBackground(bool enable, float time);

protected:
    Engine::Ref<Engine::SpriteRenderer> viewRenderer;
    Engine::Ref<Engine::ClipPlayer> bgAnimation;

private:
    void ShowCurrent(TileMoveDirection direction);
    bool LeadsToNextCell() const;
    void PlayBackground(const char* clip);

    Engine::Ref<Engine::SceneObject> current;

    BOOST_DESCRIBE_CLASS(QP_DefaultBoardPieceView, (QP_View), (otherPicture, currentPrefab, HitColor), (), ())
};

// A floor with layers on it, drawn one above the other, of which each is there or gone.
class FloorLayersView : public QP_DefaultBoardPieceView {
public:
    Engine::Ref<Engine::SceneObject> destroyEffect;

    void Init(Engine::Object* element, bool forceInit) override;
    void EnableBackground(bool enable, float time) override;

protected:
    using Layers = std::vector<Engine::Ref<Engine::SceneObject>>;
    virtual const Layers& AllLayers() const = 0;  // the lowest first
    // After the cell's number of layers has changed.
    void ShowNewLayer();
    void HideLostLayer();

private:
    // By the cell's health, which is one more than its layers; none beyond those that were drawn.
    Engine::SceneObject* LayerAt(int index) const;
    int CellHealth() const;

    BOOST_DESCRIBE_CLASS(FloorLayersView, (QP_DefaultBoardPieceView), (destroyEffect), (), ())
};

// A cell with layers of honey on its floor.
class QP_HoneyBoardPieceView : public FloorLayersView {
public:
    Layers honeyLayers;
    Engine::Ref<Engine::ClipPlayer> animation;

    void PutHoney();
    void RemoveHoney();

protected:
    const Layers& AllLayers() const override { return honeyLayers; }

private:
    BOOST_DESCRIBE_CLASS(QP_HoneyBoardPieceView, (FloorLayersView), (honeyLayers, animation), (), ())
};

// The layers of the framework's layered cell: moss, or a cage.
class QP_LayeredBoardPieceView : public FloorLayersView {
public:
    Layers layers;
    std::string sound;  // of a layer that goes

    void OnCreate() override;

protected:
    const Layers& AllLayers() const override { return layers; }

private:
    void HandleOnLayerDestroyed(Match3BoardPiece* cell, int health);

    BOOST_DESCRIBE_CLASS(QP_LayeredBoardPieceView, (FloorLayersView), (layers, sound), (), ())
};
