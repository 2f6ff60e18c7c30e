#pragma once

#include <map>
#include <string>

#include "core/UseFramework.h"

namespace Gemvale::Serialization {
class BoardDataSO;
}

// What a template of the tile table is.
struct TileKind {
    TileType type = TileType::NORMAL;
    TileColorType color = TileColorType::None;
};
using TileKinds = std::map<std::string, TileKind>;  // by the templates' names

// Tells the author of a drawn board why nobody could win it: throws an Engine::ContentError that names the goal or the
// cell.
void ReviewBoard(const Gemvale::Serialization::BoardDataSO& board, const TileKinds& kinds);
