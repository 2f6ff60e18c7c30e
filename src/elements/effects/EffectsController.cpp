/*
 * Keeps the list of running destroy effects and draws colours for those that clear by colour.
 * Effects are entered and taken out through AddEffect and RemoveEffect, and IsRunningEffects
 * reports true until the list is empty.
 */
#include "elements/effects/EffectsController.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/grid/VZ3Utils.h"
#include "board/spawning/BoardDataProvider.h"
#include "elements/effects/DestroyByColorElementEffect.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Controller {

REGISTER_CLASS(EffectsController)

void EffectsController::Clean() {
    // Only forgets the effects; it neither stops nor destroys them.
    CurrentEffects.clear();
}

void EffectsController::AddEffect(AbstractDestroyElementEffect* effect) {
    CurrentEffects.push_back(effect);
}

void EffectsController::RemoveEffect(AbstractDestroyElementEffect* effect) {
    // Removes a single entry and ignores an unknown effect. One that was added twice needs two
    // calls.
    const auto found = std::find(CurrentEffects.begin(), CurrentEffects.end(), Engine::Ref(effect));
    if (found != CurrentEffects.end()) CurrentEffects.erase(found);
}

bool EffectsController::IsRunningEffects() const {
    return !CurrentEffects.empty();
}

std::vector<TileColorType> EffectsController::GetCurrentUsedColors() {
    std::vector<TileColorType> colors;
    for (const auto& effect : CurrentEffects) {
        if (const auto* byColor = Engine::As<DestroyByColorElementEffect>(effect))
            colors.push_back(byColor->destroyColor);
    }
    return colors;
}

TileColorType EffectsController::GetRandomColorForDestroyByColorEffect() {
    const BoardData* board = BoardData::Current();
    if (!board || !board->Provider()) return TileColorType::None;
    std::vector<TileColorType> colors = board->Provider()->GetAvailableColors(false);
    const std::vector<TileColorType> used = GetCurrentUsedColors();
    // Colours that running effects are already clearing are left out, so that a new one goes for
    // different tiles. Three colours on offer with one in use leave two to draw from.
    std::erase_if(colors,
                  [&](TileColorType color) { return std::find(used.begin(), used.end(), color) != used.end(); });
    return VZ3Utils::GetRandomElement(colors);
}

}  // namespace Gemvale::Core::Controller
