#pragma once

#include <boost/describe/enum.hpp>

// What the rooms of the board name in common. Level files store the numbers, so they never change.
namespace Gemvale::Core {

namespace Types {

// The kind of a tile. Count also stands for "any kind" in the rules of near destruction.
enum class TileType {
    NORMAL = 0,
    SPECIAL_BOMB = 1,
    SPECIAL_ROW = 2,
    SPECIAL_COLUMN = 3,
    SPECIAL_BOMB_COLOR = 4,
    CHANGE_COLOR = 5,
    DROPPER = 6,
    COLLECTIBLE = 7,
    SPECIAL_MOVING_BLOCKER = 8,
    SPECIAL_BLOCKER = 9,
    SPECIAL_BOX = 10,
    SPECIAL_RAINBOW = 11,
    SPECIAL_2XBOMB = 12,
    SPECIAL_ROWCOL_BOMB = 13,
    SPECIAL_AIRPLANE = 14,
    SPECIAL_AIRPLANE_ROW = 15,
    SPECIAL_AIRPLANE_COL = 16,
    SPECIAL_AIRPLANE_BOMB = 17,
    SPECIAL_2XAIRPLANE = 18,
    SPECIAL_2XRAINBOW = 19,
    SPECIAL_2XROW_COL = 20,
    SPECIAL_RAINBOW_ROW_COL = 21,
    SPECIAL_RAINBOW_BOMB = 23,
    SPECIAL_RAINBOW_AIR = 24,
    LAYERED_TILE = 22,
    WINE_BOX = 25,
    WINE_BOTTLE = 26,
    HONEY = 27,
    SPAWNER_SPECIAL_TILE = 28,
    COLOR_ACCUMULATOR = 29,
    NORMAL_TILE_BLOCKER = 30,
    GRAVITY_BLOCKER = 31,
    LINKED_BLOCKER_TILE = 32,
    FOUR_COLORS_TILE = 33,
    Count = 34
};
BOOST_DESCRIBE_ENUM(TileType, NORMAL, SPECIAL_BOMB, SPECIAL_ROW, SPECIAL_COLUMN, SPECIAL_BOMB_COLOR, CHANGE_COLOR,
                    DROPPER, COLLECTIBLE, SPECIAL_MOVING_BLOCKER, SPECIAL_BLOCKER, SPECIAL_BOX, SPECIAL_RAINBOW,
                    SPECIAL_2XBOMB, SPECIAL_ROWCOL_BOMB, SPECIAL_AIRPLANE, SPECIAL_AIRPLANE_ROW, SPECIAL_AIRPLANE_COL,
                    SPECIAL_AIRPLANE_BOMB, SPECIAL_2XAIRPLANE, SPECIAL_2XRAINBOW, SPECIAL_2XROW_COL,
                    SPECIAL_RAINBOW_ROW_COL, SPECIAL_RAINBOW_BOMB, SPECIAL_RAINBOW_AIR, LAYERED_TILE, WINE_BOX,
                    WINE_BOTTLE, HONEY, SPAWNER_SPECIAL_TILE, COLOR_ACCUMULATOR, NORMAL_TILE_BLOCKER, GRAVITY_BLOCKER,
                    LINKED_BLOCKER_TILE, FOUR_COLORS_TILE, Count)

BOOST_DEFINE_ENUM_CLASS(TileColorType, None, Pink, White, Blue, Yellow, Purple, Orange, Red, Green, Count)

// Where a tile is moved to, by the player or by gravity. Count as a move means a tap.
BOOST_DEFINE_ENUM_CLASS(TileMoveDirection, Left, Top, Right, Bottom, Count)

BOOST_DEFINE_ENUM_CLASS(TileCornerDirection, None, TopLeft, TopRight, BottomRight, BottomLeft)

BOOST_DEFINE_ENUM_CLASS(DirectionalDiection, None, Horizontal, Vertical)

BOOST_DEFINE_ENUM_CLASS(BoardPieceType, DEFAULT, EMPTY, BORDER, LAYER, JAIL, HONEY)

// The small pieces from which the outline of a board is put together, four to a cell.
BOOST_DEFINE_ENUM_CLASS(BorderType, None_Empty, None_Filled, Line_Left, Line_Top, Line_Right, Line_Bottom,
                        Corner_TopLeft, Corner_TopRight, Corner_BottomRight, Corner_BottomLeft, Inverse_Corner_TopLeft,
                        Inverse_Corner_TopRight, Inverse_Corner_BottomRight, Inverse_Corner_BottomLeft)

BOOST_DEFINE_ENUM_CLASS(BorderQuadrant, TopLeft, TopRight, BottomLeft, BottomRight, Count)

}  // namespace Types

namespace BoardElement {

// A cell's way to one of the eight cells around it; known to files and callers as Match3BoardPiece.LinkType.
BOOST_DEFINE_ENUM_CLASS(LinkType, Top, TopRight, Right, BottomRight, Bottom, BottomLeft, Left, TopLeft, Count)

}  // namespace BoardElement

namespace BoardComponent {

// How hard a wall is: a soft one breaks by a match beside it, a strong one only by an effect, the last one never.
BOOST_DEFINE_ENUM_CLASS(WallType, SOFT, STRONG, INDESTRUCTIBLE)

}  // namespace BoardComponent

namespace Data {

// The kind of value that a spawn entry sets on the tiles it makes.
enum class PropertyType { NONE = -1, BOOL, STRING, INTEGER, FLOAT, ENUM, LIST, PROPERTIES };
BOOST_DESCRIBE_ENUM(PropertyType, NONE, BOOL, STRING, INTEGER, FLOAT, ENUM, LIST, PROPERTIES)

// Whether a property is merged into the tile's members, or left to the tile to read.
BOOST_DEFINE_ENUM_CLASS(PropertyContext, NONE, AUTO_GENERADED)

BOOST_DEFINE_ENUM_CLASS(ColorSelectionMethod, ColorBased, TypeBased)

}  // namespace Data

namespace PowerUps {

// The power-ups of the game; a power-up's id is the name of its member here.
BOOST_DEFINE_ENUM_CLASS(PowerupType, Hammer, ExtraRockets, ExtraBombs, ExtraColorBombs, Cross, Area)

// Used during play, or chosen before the level.
BOOST_DEFINE_ENUM_CLASS(PowerupSubType, PowerUp, Booster)

}  // namespace PowerUps

namespace Finder {

// Which of the possible moves a hint shows.
BOOST_DEFINE_ENUM_CLASS(MatchSelectionMode, NONE, FIRST, RANDOM, BEST)

BOOST_DEFINE_ENUM_CLASS(ShuffleMode, None, Random, RemovingMatches)

}  // namespace Finder

namespace Utils {

BOOST_DEFINE_ENUM_CLASS(VZ3ScreenOrientation, None, Portrait, Landscape)

}  // namespace Utils

}  // namespace Gemvale::Core
