#pragma once

#include <optional>

#include "board/conditions/DropTileWinCondition.h"
#include "core/UseFramework.h"

// Bring so many items down and out of the board; how many can be tuned for each level.
class QP_DropTileWinCondition : public DropTileWinCondition {
public:
    void InitComponent() override;
    std::string GetLevelType(AbstractLoseCondition* loseCondition) override;
    void ConfigureDestroyNumber() override;
    Engine::Sprite* GetDisplayerThumbnail() override;

    // The items that are on the board now.
    TileList GetExistingTiles() const;
    // The cells from which items can come, as they were when first asked for.
    const std::vector<BoardCoord>& GetSpawnersCoords();

private:
    std::optional<std::vector<BoardCoord>> spawnersCoords;

    BOOST_DESCRIBE_CLASS(QP_DropTileWinCondition, (DropTileWinCondition), (), (), ())
};
