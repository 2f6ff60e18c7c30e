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
    std::string prefabTopSpawnMaskPath = "VZ3Framework/Prefabs/Spawners/SpawnMaskBoard";

    void OnDestroy() override;
    void InitializeController() override;
    void SetConfiguration(const VZ3GameCameraConfig& other);
    // Hides the tiles above this cell, or below it, with a mask that moves with the camera.
    void ConfigureMask(const Match3BoardPiece* piece, bool top);
    // Clears the top row of what is visible, unless the board ends there.
    void HandleOnNotMatchesFound();

protected:
    void HandleOnStableBoard();
    void HandleOnFinishCameraScroll();

    Engine::Ref<BoardData> boardData;
    Engine::Ref<Engine::SceneObject> maskAnchor;
    Engine::Ref<Engine::SceneObject> bottomMask;

private:
    BOOST_DESCRIBE_CLASS(BoardCameraController, (AbstractController),
                         (bottomMaskOffset, topMaskOffset, maskScale, prefabTopSpawnMaskPath), (), ())
};

}  // namespace Gemvale::Core::Utils
