#pragma once

#include "content/views/QP_TileView.h"

// An item that has to leave the board. Its pictures take turns from one item to the next.
class QP_DropTileRenderer : public QP_TileView {
public:
    static inline int renderIdx = 0;

    float tileDropAnimDelay = 0.4f;
    std::vector<Engine::Ref<Engine::SceneObject>> renders;
    Engine::Ref<Engine::SceneObject> goKeyParticles;

    void Init(Engine::Object* element, bool forceInit) override;
    void OnStart() override;
    void DestroyView(Engine::Object* source, bool useEffect, EndCallback endCallback) override;

    // Lets the object sink by one cell.
    void Drop(Engine::SceneObject* origin, Engine::Action onFinished);
    void SelectDropRender(int index);

private:
    BOOST_DESCRIBE_CLASS(QP_DropTileRenderer, (QP_TileView), (tileDropAnimDelay, renders, goKeyParticles), (), ())
};
