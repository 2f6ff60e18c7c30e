/*
 * Turns SVG text into trimmed pixels for an atlas page, with librsvg and cairo. ReadFrame comes
 * first: it parses the text, checks its references and gives the Frame whose checked sizes the
 * other steps rely on. Render draws the whole frame onto a canvas of premultiplied colours, and
 * Trim cuts out the visible part, divides the alpha out of the colours and adds the padding.
 * Render parses the text again, so the steps share nothing but what is passed to them.
 */
#include "Picture.h"

#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <regex>
#include <set>
#include <sstream>
#include <stdexcept>

namespace Atlas {
namespace {

// Compared with the longer side times detail, before any scale: a side of 8192 passes, and at
// scale 1.6 its canvas is 13108 pixels long.
constexpr double LongestSide = 8192;

using Handle = std::unique_ptr<RsvgHandle, decltype(&g_object_unref)>;

// Takes over the error: the message is copied before g_clear_error frees it. A null error is
// allowed.
[[noreturn]] void Fail(GError* error) {
    std::string reason = error ? error->message : "unknown error";
    reason.erase(reason.find_last_not_of("\n ") + 1);
    g_clear_error(&error);
    throw std::runtime_error(reason);
}

Handle Parse(const std::string& svg) {
    GError* error = nullptr;
    const auto* data = reinterpret_cast<const guint8*>(svg.data());
    RsvgHandle* handle = rsvg_handle_new_from_data(data, svg.size(), &error);
    if (!handle) Fail(error);
    return {handle, &g_object_unref};
}

// librsvg draws nothing for a gradient, mask or shape that doesn't exist, and says nothing either.
void CheckReferences(const std::string& svg) {
    static const std::regex id(R"re(\sid\s*=\s*["']([^"']+)["'])re");
    static const std::regex use(R"re(url\(\s*["']?#([^"')\s]+)|href\s*=\s*["']([^"']*)["'])re");
    const std::sregex_iterator end;
    std::set<std::string> ids;
    // All ids are gathered first, because a reference may stand before the element it names.
    // References that Compose has redirected are local by now, so an href that is neither "#id"
    // nor data is refused.
    for (std::sregex_iterator match(svg.begin(), svg.end(), id); match != end; ++match) ids.insert((*match)[1]);
    for (std::sregex_iterator match(svg.begin(), svg.end(), use); match != end; ++match) {
        std::string target = (*match)[1];
        if (!(*match)[1].matched) {
            target = (*match)[2];
            if (target.starts_with("data:")) continue;
            if (!target.starts_with("#")) throw std::runtime_error("refers to another file: " + target);
            target.erase(0, 1);
        }
        if (!ids.contains(target)) throw std::runtime_error("refers to #" + target + ", which does not exist");
    }
}

template <size_t Count>
void ReadNumbers(const std::string& root, const std::string& attribute, std::array<double, Count>& numbers) {
    std::smatch match;
    // Without the attribute the numbers keep the defaults that the caller has set.
    if (!std::regex_search(root, match, std::regex("\\s" + attribute + R"re(\s*=\s*["']([^"']*)["'])re"))) return;
    std::istringstream text(match[1]);
    // A decimal point is read as such, whatever the locale of the program.
    text.imbue(std::locale::classic());
    for (double& number : numbers) text >> number;
    std::string rest;
    // Exactly Count numbers, parted by spaces: for two, "0.5" fails at the second number, "0.5 0
    // 1" leaves a rest, and "0.5,0" stops at the comma.
    if (!text || text >> rest)
        throw std::runtime_error(attribute + " needs " + std::to_string(Count) + " numbers, not \"" + match[1].str() +
                                 '"');
}

// A colour of its own has what is solid enough. Nearly clear pixels are too coarse for that: they take the colour of
// what is next to them, and so do clear ones, or filtering would draw a dark rim around light pictures.
uint32_t PlainColour(const Canvas& canvas, int x, int y) {
    constexpr uint32_t solid = 16;
    const uint32_t own = canvas.pixels[size_t(y) * canvas.width + x];
    // Reach 0 looks at the pixel alone; 1 to 3 look at squares of 3, 5 and 7 pixels around it, cut
    // off at the canvas. The first square with any alpha decides.
    for (int reach = own >> 24 >= solid ? 0 : 1; reach <= Padding; ++reach) {
        uint32_t alpha = 0, red = 0, green = 0, blue = 0;
        for (int nearY = std::max(y - reach, 0); nearY <= std::min(y + reach, canvas.height - 1); ++nearY)
            for (int nearX = std::max(x - reach, 0); nearX <= std::min(x + reach, canvas.width - 1); ++nearX) {
                const uint32_t pixel = canvas.pixels[size_t(nearY) * canvas.width + nearX];
                alpha += pixel >> 24;
                red += pixel >> 16 & 255;
                green += pixel >> 8 & 255;
                blue += pixel & 255;
            }
        if (!alpha) continue;
        // Premultiplied sums divided by the summed alpha give an average in which solid pixels
        // weigh more. One pixel with alpha 128 and red 64 gives (64 * 255 + 64) / 128 = 128.
        auto plain = [&](uint32_t sum) { return std::min((sum * 255 + alpha / 2) / alpha, 255u); };
        // The pixel keeps its own alpha, even if its colour comes from neighbours. Red and blue
        // change places, from cairo's 0xAARRGGBB to R, G, B, A in the memory of a little-endian
        // machine.
        return (own & 0xff000000) | plain(blue) << 16 | plain(green) << 8 | plain(red);
    }
    return 0;
}

}  // namespace

Frame ReadFrame(const std::string& svg) {
    Handle handle = Parse(svg);
    CheckReferences(svg);
    Frame frame;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle.get(), &frame.width, &frame.height) || frame.width < 1 ||
        frame.height < 1)
        throw std::runtime_error("the <svg> element needs a width and a height in pixels");
    const size_t begin = svg.find("<svg");
    // Only the root's opening tag is searched, so the same attributes on inner elements don't
    // count.
    const std::string root = svg.substr(begin, svg.find('>', begin) - begin);
    ReadNumbers(root, "data-pivot", frame.pivot);
    ReadNumbers(root, "data-border", frame.border);
    std::array detail{1.0};
    ReadNumbers(root, "data-detail", detail);
    frame.detail = detail[0];
    if (!(frame.detail > 0 && frame.detail <= 2))
        throw std::runtime_error("data-detail lies above 0, and at most at 2");
    if (std::max(frame.width, frame.height) * frame.detail > LongestSide)
        throw std::runtime_error("is too large; give it less data-detail, or tile it");
    // The first and third border lie along the width, the second and fourth along the height.
    // Together they may just fill it: 60 and 40 pass for a width of 100, 60 and 50 don't.
    if (frame.border[0] + frame.border[2] > frame.width || frame.border[1] + frame.border[3] > frame.height)
        throw std::runtime_error("data-border is larger than the picture");
    return frame;
}

int PixelsFor(double length, const Frame& frame, double scale) {
    // Rounds up, but forgives a hundredth of a pixel, so that a product a hair above 160 stays at
    // 160 while 160.5 gives 161.
    return std::max(1, int(std::ceil(length * scale * frame.detail - 0.01)));
}

Canvas Render(const std::string& svg, const Frame& frame, double scale) {
    Handle handle = Parse(svg);
    Canvas canvas;
    canvas.width = PixelsFor(frame.width, frame, scale);
    canvas.height = PixelsFor(frame.height, frame, scale);
    canvas.pixels.resize(size_t(canvas.width) * canvas.height);
    // The surface draws straight into canvas.pixels, which resize has filled with clear pixels.
    // The vector must not be resized until the surface is finished.
    cairo_surface_t* surface =
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(canvas.pixels.data()), CAIRO_FORMAT_ARGB32,
                                            canvas.width, canvas.height, canvas.width * 4);
    cairo_t* context = cairo_create(surface);
    // The last row and column are filled, too: pictures that stand side by side show no seam.
    cairo_scale(context, canvas.width / frame.width, canvas.height / frame.height);
    const RsvgRectangle view{0, 0, frame.width, frame.height};
    GError* error = nullptr;
    const bool drawn = rsvg_handle_render_document(handle.get(), context, &view, &error);
    cairo_destroy(context);
    cairo_surface_finish(surface);
    cairo_surface_destroy(surface);
    // Only now, after cairo's objects are released, or the exception would leak them.
    if (!drawn) Fail(error);
    return canvas;
}

Picture Trim(const Canvas& canvas, bool keepClearEdges) {
    constexpr uint32_t visible = 3;
    // Right and bottom lie one past the last visible pixel: visible columns 10 to 19 give left 10,
    // right 20 and a width of 10. If right is still 0 after the loops, no pixel was visible.
    int left = canvas.width, top = canvas.height, right = 0, bottom = 0;
    for (int y = 0; y < canvas.height; ++y)
        for (int x = 0; x < canvas.width; ++x) {
            if (canvas.pixels[size_t(y) * canvas.width + x] >> 24 < visible) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = y + 1;
        }
    if (right == 0) throw std::runtime_error("shows nothing");
    // Borders are measured from the edges of the frame, so a stretched picture keeps its whole
    // canvas. A wholly clear one has failed above even so.
    if (keepClearEdges) left = top = 0, right = canvas.width, bottom = canvas.height;

    Picture picture{left, top, right - left, bottom - top, {}};
    picture.pixels.reserve(size_t(picture.width + 2 * Padding) * (picture.height + 2 * Padding));
    // Beyond the canvas its edge goes on, so that a picture that fills its frame stays solid up to the edge.
    for (int y = top - Padding; y < bottom + Padding; ++y)
        for (int x = left - Padding; x < right + Padding; ++x)
            picture.pixels.push_back(
                PlainColour(canvas, std::clamp(x, 0, canvas.width - 1), std::clamp(y, 0, canvas.height - 1)));
    return picture;
}

}  // namespace Atlas
