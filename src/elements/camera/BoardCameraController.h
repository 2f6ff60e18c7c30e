#pragma once

#include "matching/AbstractController.h"

namespace Gemvale::Core::Utils {

// Moves the visible part of a tall board down when its upper rows have been cleared.
class BoardCameraController : public AbstractController {
public:
    Engine::Vector3 bottomMaskOffset{0, 0, 0};
    Engine::Vector3 topMaskOffset{0, 0, 0};
    Engine::Vector2 maskScale{1, 1};

    void OnDestroy() override;
    void InitializeController() override;

protected:
    void HandleOnStableBoard();

private:
    BOOST_DESCRIBE_CLASS(BoardCameraController, (AbstractController), (bottomMaskOffset, topMaskOffset, maskScale), (),
                         ())
};

}  // namespace Gemvale::Core::Utils
