#pragma once

#include <functional>
#include <map>

#include "core/UseFramework.h"
#include "engine/Math.h"

// What several effects of special tiles have in common.
namespace QP_Utils {

// Visits the cells in play at most so many columns and rows away, column by column from the left.
void ForEachCellAround(Match3BoardElement* element, int ratio,
                       const std::function<void(Match3BoardPiece* cell, int columns, int rows)>& action);
// The same cells by their ring around the element, without the four outermost corners. Ring 0 is the element's own
// cell.
std::map<int, BoardPieceList> GetAffectedElementsInRatio(Match3BoardElement* element, int ratio);

// Shows a burst at a place for so many seconds. None is fine.
void ShowFor(const Engine::Ref<Engine::SceneObject>& effect, Engine::Vector3 position, float seconds);

void PlayParticles(Engine::SceneObject* object, bool includeInactive);

}  // namespace QP_Utils
