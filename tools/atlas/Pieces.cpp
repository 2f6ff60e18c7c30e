/*
 * Cuts pictures into pieces that fit onto a page and copies them there. Cut decides the pieces,
 * RoomFor the space to reserve for each, and Paste fills exactly that space, so the packing must
 * use RoomFor as well.
 */
#include "Pieces.h"

#include <algorithm>

namespace Atlas {
namespace {

// Beyond its padding the outermost pixels go on.
uint32_t PixelAt(const Picture& picture, int x, int y) {
    const int width = picture.width + 2 * Padding, height = picture.height + 2 * Padding;
    return picture
        .pixels[size_t(std::clamp(y + Padding, 0, height - 1)) * width + std::clamp(x + Padding, 0, width - 1)];
}

bool ShowsSomething(const Picture& picture, const Piece& piece) {
    for (int y = piece.y; y < piece.y + piece.height; ++y)
        for (int x = piece.x; x < piece.x + piece.width; ++x)
            if (PixelAt(picture, x, y) >> 24) return true;
    return false;
}

}  // namespace

std::vector<Piece> Cut(const Picture& picture) {
    if (RoomFor(std::max(picture.width, picture.height)) <= PageSize) return {{0, 0, picture.width, picture.height}};
    // 2048 / 4 - 8 = 504, for which RoomFor gives 512. The last piece of a row or column may be
    // smaller.
    constexpr int side = PageSize / 4 - 2 * Margin;  // sixteen fill a page
    std::vector<Piece> pieces;
    for (int y = 0; y < picture.height; y += side)
        for (int x = 0; x < picture.width; x += side) {
            const Piece piece{x, y, std::min(side, picture.width - x), std::min(side, picture.height - y)};
            if (ShowsSomething(picture, piece)) pieces.push_back(piece);
        }
    return pieces;
}

int RoomFor(int length) {
    // Rounds up to the grid and adds a margin on both sides: 5 takes 8 + 8 = 16, and 2040 is the
    // longest side that fits a page.
    return (length + Margin - 1) / Margin * Margin + 2 * Margin;
}

void Paste(const Picture& picture, const Piece& piece, uint32_t* room, int pageWidth) {
    for (int y = 0; y < RoomFor(piece.height); ++y)
        for (int x = 0; x < RoomFor(piece.width); ++x)
            room[size_t(y) * pageWidth + x] = PixelAt(picture, piece.x + x - Margin, piece.y + y - Margin);
}

}  // namespace Atlas
