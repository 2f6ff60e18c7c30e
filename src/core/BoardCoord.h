#pragma once

#include <boost/describe/class.hpp>
#include <compare>
#include <string>
#include <string_view>

namespace Gemvale::Core::Data {

// A place on the board. Row 0 is the top row, column 0 the left column; (-1, -1) stands for no cell.
struct BoardCoord {
    int row = 0;
    int col = 0;

    static constexpr BoardCoord None() { return {-1, -1}; }

    void OffsetBy(BoardCoord offset);
    void OffsetByAndClamp(BoardCoord offset, int clampToMaxRow, int clampToMaxColumn);
    void OffsetByAndClamp(int rowOffset, int colOffset, int clampToMaxRow, int clampToMaxColumn);
    std::string ToString() const;

    // Cells and tiles carry their place at the start of their name: "[3,4] DefaultBoardPiece".
    static BoardCoord ParseCoordFromString(std::string_view strName);
    static bool IsFormattedName(std::string_view strName);

    friend constexpr BoardCoord operator+(BoardCoord a, BoardCoord b) { return {a.row + b.row, a.col + b.col}; }
    friend constexpr BoardCoord operator-(BoardCoord a, BoardCoord b) { return {a.row - b.row, a.col - b.col}; }
    friend constexpr auto operator<=>(const BoardCoord&, const BoardCoord&) = default;

    BOOST_DESCRIBE_CLASS(BoardCoord, (), (row, col), (), ())
};

}  // namespace Gemvale::Core::Data
