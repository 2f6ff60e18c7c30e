#pragma once

#include "core/UseFramework.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// Lights up the tile that the player has tapped: a second tap sets off a special tile, one beside it swaps the two.
class TileSelectionMark : public Engine::Component {
public:
    void OnStart() override;
    void OnDestroy() override;

private:
    void HandleOnAnyElementSelected(Match3BoardElement* element, bool selected);

    Engine::Ref<Engine::SceneObject> mark;
    Engine::Ref<Engine::SceneObject> shown;

    BOOST_DESCRIBE_CLASS(TileSelectionMark, (Engine::Component), (), (), (mark))
};
