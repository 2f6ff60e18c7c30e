/*
 * Registers the enums of Enumerations.h so that their names can be looked up at run time, as the
 * log does.
 */
#include "core/Enumerations.h"

#include "engine/register/Register.h"

namespace Gemvale::Core {

// A new enum needs a line here besides its description in the header. LinkType is given its name
// explicitly, since its C++ scope differs from the one files use.
REGISTER_ENUM(Types::TileType)
REGISTER_ENUM(Types::TileColorType)
REGISTER_ENUM(Types::TileMoveDirection)
REGISTER_ENUM(Types::TileCornerDirection)
REGISTER_ENUM(Types::DirectionalDiection)
REGISTER_ENUM(Types::BoardPieceType)
REGISTER_ENUM(Types::BorderType)
REGISTER_ENUM(Types::BorderQuadrant)
REGISTER_ENUM(BoardElement::LinkType, .As("Gemvale.Core.BoardElement.Match3BoardPiece+LinkType"))
REGISTER_ENUM(BoardComponent::WallType)
REGISTER_ENUM(Data::PropertyType)
REGISTER_ENUM(Data::PropertyContext)
REGISTER_ENUM(Data::ColorSelectionMethod)
REGISTER_ENUM(PowerUps::PowerupType)
REGISTER_ENUM(PowerUps::PowerupSubType)
REGISTER_ENUM(Finder::MatchSelectionMode)
REGISTER_ENUM(Finder::ShuffleMode)
REGISTER_ENUM(Utils::VZ3ScreenOrientation)

}  // namespace Gemvale::Core
