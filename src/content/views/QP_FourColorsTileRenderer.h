#pragma once

#include "content/views/QP_TileView.h"

class QP_FourColorsTile;

// A window with four coloured panes. Each lights up when its colour has been found.
class QP_FourColorsTileRenderer : public QP_TileView {
public:
    // A pane, and what shows that its colour has been found.
    struct ColorTypes {
        TileColorType tileColorType = TileColorType::None;
        Engine::Ref<Engine::SceneObject> goColor;
        Engine::Ref<Engine::SceneObject> shadow;
        Engine::Ref<Engine::SceneObject> vfxGO;

        BOOST_DESCRIBE_CLASS(ColorTypes, (), (tileColorType, goColor, shadow, vfxGO), (), ())
    };

    std::vector<ColorTypes> allColors;

    void Init(Engine::Object* element, bool forceInit) override;
    void OnDisable() override;
    void OnDestroy() override;

    // The pane of this colour; none when there is none.
    Engine::SceneObject* PaneOf(TileColorType color) const;

private:
    void PlacePanes();
    void ShowAll();
    void HandleOnStartGame();
    void HandleOnColorDestroyed(TileColorType color);

    Engine::Ref<QP_FourColorsTile> fourColorsTile;
    std::vector<ColorTypes> colorsUsed;

    BOOST_DESCRIBE_CLASS(QP_FourColorsTileRenderer, (QP_TileView), (allColors), (), ())
};
