#pragma once

#include "Picture.h"

namespace Atlas {

constexpr int PageSize = 2048;
// The game draws far things from copies of a page that are up to so many times smaller. Pieces lie on that grid, with
// that much of their surroundings on each side, so that even there neighbours never shine into each other.
constexpr int Margin = 4;

// A part of a picture that fits onto a page.
struct Piece {
    int x = 0, y = 0, width = 0, height = 0;  // in the picture, without its padding
};

// One piece, unless the picture is too large for a page. Pieces that show nothing are left out.
std::vector<Piece> Cut(const Picture& picture);
// What a side of a piece takes on a page.
int RoomFor(int length);
// Fills the piece's room, which begins at this pixel of a page.
void Paste(const Picture& picture, const Piece& piece, uint32_t* room, int pageWidth);

}  // namespace Atlas
