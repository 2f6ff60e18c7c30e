#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace Atlas {

// So far a picture's colours are spread into the clear around it.
constexpr int Padding = 3;

// What an author says about a picture on its <svg> element.
struct Frame {
    double width = 0, height = 0;  // reference pixels
    std::array<double, 2> pivot{0.5, 0.5};
    std::array<double, 4> border{};
    double detail = 1;  // the share of the usual pixels, along each side, that it needs
};

// A canvas as cairo leaves it: colours already multiplied by their alpha, 0xAARRGGBB.
struct Canvas {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;
};

// What goes onto a page: the part of the canvas that shows something, with Padding pixels on each side.
struct Picture {
    int x = 0, y = 0, width = 0, height = 0;  // on the canvas, without the padding
    std::vector<uint32_t> pixels;             // bytes R, G, B, A; colours as they are, whatever their alpha
};

// Of a canvas, for a side of the frame.
int PixelsFor(double length, const Frame& frame, double scale);

// These three throw std::runtime_error with a reason that an author understands.
Frame ReadFrame(const std::string& svg);
Canvas Render(const std::string& svg, const Frame& frame, double scale);
Picture Trim(const Canvas& canvas, bool keepClearEdges);

}  // namespace Atlas
