/*
 * Moves board places by an offset, with or without a limit, and turns them to and from text.
 * Parsing yields None() for text it cannot read and never throws that failure at the caller.
 */
#include "core/BoardCoord.h"

#include <algorithm>

#include "engine/register/Register.h"
#include "engine/system/Format.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(BoardCoord)

void BoardCoord::OffsetBy(BoardCoord offset) {
    *this = *this + offset;
}

void BoardCoord::OffsetByAndClamp(BoardCoord offset, int clampToMaxRow, int clampToMaxColumn) {
    OffsetByAndClamp(offset.row, offset.col, clampToMaxRow, clampToMaxColumn);
}

void BoardCoord::OffsetByAndClamp(int rowOffset, int colOffset, int clampToMaxRow, int clampToMaxColumn) {
    // The upper limit is applied first, then zero, so a negative limit still ends at 0. Row 7
    // moved by 3 with limit 8 gives 8; row 1 moved by -4 gives 0.
    row = std::max(0, std::min(row + rowOffset, clampToMaxRow));
    col = std::max(0, std::min(col + colOffset, clampToMaxColumn));
}

std::string BoardCoord::ToString() const {
    // ParseCoordFromString does not read this form back: it finds no closing bracket after the
    // comma and returns None().
    return "[BoardCoord] (" + std::to_string(row) + "," + std::to_string(col) + ")";
}

BoardCoord BoardCoord::ParseCoordFromString(std::string_view strName) {
    if (!IsFormattedName(strName)) return None();
    const std::size_t comma = strName.find(',');
    // "[3,4] DefaultBoardPiece" splits into "[3" and "4] DefaultBoardPiece", which the bracket
    // searches trim to "3" and "4".
    std::string_view rowText = strName.substr(0, comma);
    std::string_view colText = strName.substr(comma + 1);
    if (const std::size_t open = rowText.find('['); open != std::string_view::npos) rowText = rowText.substr(open + 1);
    // Names come from level files too, so a malformed one is no cell.
    const std::size_t close = colText.find(']');
    if (close == std::string_view::npos) return None();
    const auto row = Engine::ParseInt(rowText);
    const auto col = Engine::ParseInt(colText.substr(0, close));
    return row && col ? BoardCoord{*row, *col} : None();
}

bool BoardCoord::IsFormattedName(std::string_view strName) {
    // Only the comma is counted, so a second one anywhere in the name makes the parse fail.
    return std::count(strName.begin(), strName.end(), ',') == 1;
}

}  // namespace Gemvale::Core::Data
