/*
 * Pins down how board coordinates are read from names and kept on the board, and how path pieces
 * are joined and cleaned.
 */
#include <gtest/gtest.h>

#include "core/BoardCoord.h"
#include "core/PathUtils.h"

namespace {

using Gemvale::Core::Data::BoardCoord;
namespace PathUtils = Gemvale::Core::Utils::PathUtils;

TEST(BoardCoordTest, IsReadFromNamesAndNothingElse) {
    // Text that can't be read gives {-1, -1} instead of an error, even for a number too large or a
    // second comma behind a well-formed bracket.
    const std::pair<const char*, BoardCoord> cases[] = {
        {"[3,4] DefaultBoardPiece", {3, 4}},
        {"[10,2] Honey", {10, 2}},
        {"[ 1 , 0 ]", {1, 0}},
        {"Honey", {-1, -1}},
        {"[3,4] Piece,A", {-1, -1}},
        {"[a,4] Piece", {-1, -1}},
        {"[3,4", {-1, -1}},
        {"[99999999999,4] Piece", {-1, -1}},
    };
    for (const auto& [name, place] : cases) EXPECT_EQ(BoardCoord::ParseCoordFromString(name), place) << name;
}

TEST(BoardCoordTest, StaysOnTheBoardWhenClamped) {
    BoardCoord place{0, 7};
    // {-1, 8} is pulled back to {0, 7}, so the limits 7 and 7 are themselves valid places.
    place.OffsetByAndClamp({-1, 1}, 7, 7);
    EXPECT_EQ(place, (BoardCoord{0, 7}));
    place.OffsetByAndClamp({2, -3}, 7, 7);
    EXPECT_EQ(place, (BoardCoord{2, 4}));
}

TEST(PathUtilsTest, JoinsAndTidies) {
    EXPECT_EQ(PathUtils::Combine("Sets", "Tiles"), "Sets/Tiles");
    EXPECT_EQ(PathUtils::Combine("Sets/", "Tiles"), "Sets/Tiles");
    EXPECT_EQ(PathUtils::Combine({"A", "B\\C", "D"}), "A/B/C/D");
    EXPECT_EQ(PathUtils::SanitizePath("\\A\\"), "/A/");
    // The first flag drops the slash at the end, the second the one in front.
    EXPECT_EQ(PathUtils::SanitizePath("/A/", true), "/A");
    EXPECT_EQ(PathUtils::SanitizePath("/A/", true, true), "A");
    EXPECT_EQ(PathUtils::SanitizePath("", true, true), "");
}

}  // namespace
