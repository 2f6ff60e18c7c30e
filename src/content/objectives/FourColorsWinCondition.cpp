/*
 * Counts the colours destroyed in four-coloured tiles towards a goal. While enabled it listens to
 * an event shared by all such tiles. Each one that counts raises the number, sends an update to
 * the listeners and then tests for the win.
 */
#include "content/objectives/FourColorsWinCondition.h"

#include "content/tiles/QP_FourColorsTile.h"
#include "content/views/QP_FourColorsTileRenderer.h"
#include "core/Debug.h"
#include "engine/register/Register.h"

REGISTER_CLASS(FourColorsWinCondition)

void FourColorsWinCondition::OnEnable() {
    AbstractWinCondition::OnEnable();
    QP_FourColorsTile::OnColorDestroyedStatic.Add(this, &FourColorsWinCondition::HandleOnColorDestroyed);
}

void FourColorsWinCondition::OnDisable() {
    AbstractWinCondition::OnDisable();
    QP_FourColorsTile::OnColorDestroyedStatic.Remove(this, &FourColorsWinCondition::HandleOnColorDestroyed);
}

void FourColorsWinCondition::HandleOnColorDestroyed(QP_FourColorsTile* tile, TileColorType color) {
    // The event is static and also reports tiles of other boards, hence the filter. Nothing is
    // counted or announced once the goal is met.
    if (isCompleted || !IsOnOwnBoard(tile)) return;
    // Raised before the update goes out, so a listener that asks for the objectives left gets the
    // new number.
    currentColors++;
    FourColorsWinConditionUpdateInfo info;
    // A tile may have no view, or one of another type. The update then goes out without a place to
    // fly from.
    const auto* window = tile->view ? Engine::As<QP_FourColorsTileRenderer>(tile->view) : nullptr;
    if (window) info.flyTransform = window->PaneOf(color);
    info.shadowSprite = objectiveDisplayerThumbnail;
    info.objectivesUpdated = -1;
    RaiseOnConditionUpdated(&info);
    CheckWin();
}

bool FourColorsWinCondition::Check() {
    // Once met, the goal stays met, even if objectiveColors is raised later.
    isCompleted = isCompleted || currentColors >= objectiveColors;
    return isCompleted;
}

std::string FourColorsWinCondition::GetLevelType(AbstractLoseCondition* /*loseCondition*/) {
    return GetWinCondTypeDescription();
}

Match3BoardElement* FourColorsWinCondition::GetConditionTile() {
    if (cachedTile) return cachedTile;
    cachedTile = MakeConditionTile(TileType::FOUR_COLORS_TILE, TileColorType::None);
    // A failed attempt leaves the cache empty, so the next call tries again.
    if (!cachedTile) {
        Gemvale::Core::Debug::LogError("Error trying instantiate Condition Tile");
        return nullptr;
    }
    Host()->SetPosition(Engine::Zero);
    cachedTile->SetLocalPosition({1000, 1000, 1000});
    return cachedTile;
}

void FourColorsWinCondition::ConfigureDestroyNumber() {
    objectiveColors = GetTweaksDestroyNumber(objectiveColors);
}
