/*
 * Declares a controller that keeps the board data and two scene objects between its handlers for a
 * stable board and for a finished camera scroll.
 */
#pragma once

#include "matching/AbstractController.h"

namespace Gemvale::Core::Utils {

// Moves the visible part of a tall board down when its upper rows have been cleared.
class BoardCameraController : public AbstractController {
public:
    static constexpr const char* TAG_GAME_CAMERA = "GameCamera";

    Engine::Vector3 bottomMaskOffset{0, 0, 0};
    Engine::Vector3 topMaskOffset{0, 0, 0};
    Engine::Vector2 maskScale{1, 1};
    // Unlike the offsets, the scale and the prefab path, these two references are left out of the
    // class description below, as is boardData.
    Engine::Ref<Engine::SceneObject> bottomMask;
    Engine::Ref<Engine::SceneObject> maskAnchor;
    std::string prefabTopSpawnMaskPath = "VZ3Framework/Prefabs/Spawners/SpawnMaskBoard";

    void OnDestroy() override;
    void InitializeController() override;

protected:
    void HandleOnStableBoard();
    void HandleOnFinishCameraScroll();

    Engine::Ref<BoardData> boardData;

private:
    BOOST_DESCRIBE_CLASS(BoardCameraController, (AbstractController),
                         (bottomMaskOffset, topMaskOffset, maskScale, prefabTopSpawnMaskPath), (), ())
};

}  // namespace Gemvale::Core::Utils
