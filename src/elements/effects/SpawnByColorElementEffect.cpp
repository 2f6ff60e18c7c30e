/*
 * Clears the predominant colour of the board and starts an extra effect on each destroyed tile,
 * provided one can be made. Init settles which entry supplies these effects, GetAffectedElements
 * settles the colour, and DestroyAffectedElement makes a fresh copy for each tile.
 */
#include "elements/effects/SpawnByColorElementEffect.h"

#include "board/grid/BoardData.h"
#include "board/grid/VZ3Utils.h"
#include "board/spawning/BoardDataProvider.h"
#include "board/spawning/ProbabilisticBoardController.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement::Effect {

REGISTER_CLASS(SpawnByColorElementEffect)

void SpawnByColorElementEffect::Init(const TileList& tilesList) {
    // Once initialized is set, a repeated call leaves the chosen candidate alone.
    if (initialized) return;
    DestroyByColorElementEffect::Init(tilesList);
    effectCandidate.Choose(effectsToSpawn, tilesList);
}

// Other than the plain colour effect it may take a colour that another one is clearing.
void SpawnByColorElementEffect::SetDestroyColor(TileColorType color, bool random) {
    randomColor = random;
    destroyColor =
        random ? VZ3Utils::GetRandomElement(BoardData::Current()->Provider()->GetAvailableColors(false)) : color;
}

void SpawnByColorElementEffect::GetAffectedElements() {
    // Chosen afresh from the board at this point, replacing what SetDestroyColor stored. If there
    // is no such colour, no tiles are reached.
    destroyColor = BoardData::Current()->ProbabilisticBoardController()->GetPredominantColorInBoard(true);
    Debug::LogError("SpawnByColor: Destruction Color: ", Engine::NameOf(destroyColor));
    if (destroyColor == TileColorType::None) return;
    ReachTiles([this](const DefaultTile& tile) { return tile.TileColor() == destroyColor; });
}

void SpawnByColorElementEffect::DestroyAffectedElement(Match3BoardElement* element, bool forceDestroy, bool useEffect,
                                                       Engine::Action OnDestroyed) {
    DestroyByColorElementEffect::DestroyAffectedElement(element, forceDestroy, useEffect, std::move(OnDestroyed));
    // Cells and missing elements go through the base call but get no extra effect.
    auto* tile = element ? Engine::As<DefaultTile>(element) : nullptr;
    AbstractDestroyElementEffect* effect = tile ? GetEffectForCombo() : nullptr;
    if (!effect) return;
    // MakeEffect returns its copy inactive, so it is woken and moved to the tile before Init and
    // Execute.
    effect->Host()->SetActive(true);
    effect->Host()->SetPosition(tile->Host()->Position());
    effect->Init({});
    effect->Execute(tile, {});
}

AbstractDestroyElementEffect* SpawnByColorElementEffect::GetEffectForCombo() {
    return effectCandidate.MakeEffect();
}

}  // namespace Gemvale::Core::BoardElement::Effect
