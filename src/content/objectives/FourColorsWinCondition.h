/*
 * Describes a goal measured in single colours, not in whole tiles. Progress, the number left and
 * completion are all worked out from objectiveColors and currentColors, so those two have to stay
 * in the same unit.
 */
#pragma once

#include "board/conditions/AbstractWinCondition.h"
#include "core/UseFramework.h"
#include "engine/drawing/Sprite.h"

class QP_FourColorsTile;

class FourColorsWinConditionUpdateInfo : public FlyToObjectiveWinConditionUpdateInfo {};

// Take so many colours out of four-coloured tiles.
class FourColorsWinCondition : public AbstractWinCondition {
public:
    Engine::Ref<Engine::Sprite> objectiveDisplayerThumbnail;
    int objectiveColors = 4;
    int currentColors = 0;

    void OnEnable() override;
    void OnDisable() override;
    float CalculateObjectiveProgress() override { return Share(currentColors, objectiveColors); }
    bool Check() override;
    std::string GetLevelType(AbstractLoseCondition* loseCondition) override;
    // With 4 wanted and 1 taken, 3 are left.
    int GetObjectivesLeft() override { return objectiveColors - currentColors; }
    Match3BoardElement* GetConditionTile() override;
    Engine::Sprite* GetDisplayerThumbnail() override { return objectiveDisplayerThumbnail; }
    void ConfigureDestroyNumber() override;

private:
    void HandleOnColorDestroyed(QP_FourColorsTile* tile, TileColorType color);

    // Made at the first call of GetConditionTile and handed out again by later calls.
    Engine::Ref<DefaultTile> cachedTile;

    BOOST_DESCRIBE_CLASS(FourColorsWinCondition, (AbstractWinCondition),
                         (objectiveDisplayerThumbnail, objectiveColors, currentColors), (), ())
};
