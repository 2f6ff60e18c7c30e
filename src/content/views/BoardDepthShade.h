#pragma once

#include "core/UseFramework.h"
#include "matching/AbstractBoardController.h"

namespace Engine {
class SpriteRenderer;
}

// The dark over those rows of a tall board that are not yet in play. It draws back as they come into play.
class BoardDepthShade : public AbstractBoardController {
public:
    Engine::Ref<Engine::SpriteRenderer> shade;  // with its pivot at the lower left
    float speed = 3;                            // in rows a second

    void OnEnable() override;
    void OnUpdate() override;

private:
    float coveredRows = 0;

    BOOST_DESCRIBE_CLASS(BoardDepthShade, (AbstractBoardController), (shade, speed), (), ())
};
