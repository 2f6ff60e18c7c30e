/*
 * Follows an SVG on its way into an atlas. ReadFrame takes the size and the data attributes,
 * Render paints the drawing at a scale, and Trim cuts it down to what is visible and pads it. Cut
 * and Paste then divide a large picture and lay its pieces on a page, while Compose comes before
 * all this and pulls in shapes from other SVG files. The drawings are tiny, so the expected pixels
 * can be worked out by hand.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "atlas/Composer.h"
#include "atlas/Picture.h"
#include "atlas/Pieces.h"

using namespace Atlas;

namespace {

std::string Svg(const std::string& attributes, const std::string& content) {
    return "<svg xmlns=\"http://www.w3.org/2000/svg\" " + attributes + ">" + content + "</svg>";
}

// Sends a drawing through reading, rendering and trimming and returns the message of the first
// step that throws, or an empty text if none does.
std::string Fault(const std::string& svg) {
    try {
        const Frame frame = ReadFrame(svg);
        Trim(Render(svg, frame, 1), false);
        return "";
    } catch (const std::exception& error) {
        return error.what();
    }
}

}  // namespace

TEST(Atlas, TrimmedPicturesKeepTheirPlaceAndHaveNoDarkRim) {
    const std::string svg = Svg("width='40' height='30' data-pivot='0.5 0' data-border='1 2 3 4'",
                                "<ellipse cx='14' cy='12' rx='8' ry='6' fill='#ffe8d0'/>");
    const Frame frame = ReadFrame(svg);
    EXPECT_EQ(frame.pivot, (std::array<double, 2>{0.5, 0}));
    EXPECT_EQ(frame.border, (std::array<double, 4>{1, 2, 3, 4}));

    const Canvas canvas = Render(svg, frame, 2);
    const Picture picture = Trim(canvas, false);
    // The ellipse spans 6 to 22 across and 6 to 18 down. At scale 2 this gives a corner at 12, 12
    // and a size of 32 by 24, without the padding.
    EXPECT_EQ(std::make_tuple(picture.x, picture.y, picture.width, picture.height), std::make_tuple(12, 12, 32, 24));
    const int row = picture.width + 2 * Padding;
    ASSERT_EQ(picture.pixels.size(), size_t(row) * (picture.height + 2 * Padding));
    for (size_t i = 0; i < picture.pixels.size(); ++i) {
        const uint32_t pixel = picture.pixels[i], alpha = pixel >> 24;
        // Filtering mixes a clear pixel with its visible neighbour, so the clear one must carry
        // the shape's colour too, or a dark rim appears. Clear pixels further away don't matter
        // and are skipped.
        const bool besideTheShape = alpha == 0 && ((i > 0 && picture.pixels[i - 1] >> 24) ||
                                                   (i + 1 < picture.pixels.size() && picture.pixels[i + 1] >> 24));
        if (alpha == 0 && !besideTheShape) continue;
        // A Picture keeps red in the lowest byte and blue in the third, so the fill #ffe8d0 must
        // give ff here and d0 below.
        EXPECT_NEAR(pixel & 255, 0xff, 12) << "red of pixel " << i << " with alpha " << alpha;
        EXPECT_NEAR(pixel >> 16 & 255, 0xd0, 12) << "blue of pixel " << i << " with alpha " << alpha;
    }
    // With true nothing is cut off and the width stays at 40 * 2 = 80.
    EXPECT_EQ(Trim(canvas, true).width, canvas.width);
}

TEST(Atlas, PicturesThatFillTheirFrameStaySolidBeyondIt) {
    const std::string svg = Svg("width='7' height='5'", "<rect width='7' height='5' fill='#204060'/>");
    // At 1.6 the width becomes 11.2, no whole number of pixels. The last column and the padding
    // must still be solid, with no half-clear edge.
    const Picture picture = Trim(Render(svg, ReadFrame(svg), 1.6), false);
    for (uint32_t pixel : picture.pixels) EXPECT_EQ(pixel, 0xff604020);
}

TEST(Atlas, LargePicturesAreCutIntoPiecesThatJoin) {
    const std::string svg = Svg("width='6000' height='20' data-detail='0.5'",
                                "<rect width='1008' height='20' fill='#F00'/><rect x='1008' width='100' height='20' "
                                "fill='#00F'/><rect x='5900' width='100' height='20'/>");
    // A detail of 0.5 halves the 6000 to 3000 pixels. Red then ends at 504, blue at 554, and the
    // black part begins at 2950.
    const Picture picture = Trim(Render(svg, ReadFrame(svg), 1), false);
    const std::vector<Piece> pieces = Cut(picture);
    ASSERT_EQ(pieces.size(), 3u) << "the clear ones between them are left out";
    EXPECT_EQ(pieces[2].x + pieces[2].width, 3000);

    const int width = RoomFor(pieces[0].width);
    // The page has just the room for one piece with its margins, and width is the length of its
    // rows.
    std::vector<uint32_t> page(size_t(width) * RoomFor(pieces[0].height));
    Paste(picture, pieces[0], page.data(), width);
    EXPECT_EQ(page[Margin + pieces[0].width - 1], 0xff0000ff);
    EXPECT_EQ(page[Margin + pieces[0].width], 0xffff0000) << "its margin shows the next piece";
}

TEST(Atlas, FaultsOfAPictureAreNamed) {
    const std::string size = "width='9' height='9'", shape = "<rect width='9' height='9'/>";
    EXPECT_EQ(Fault(Svg(size, shape)), "");
    // The group is never closed. The rest of the message is the parser's own wording, so only the
    // line number is checked.
    EXPECT_NE(Fault(Svg(size, "<g>" + shape)).find("line 1"), std::string::npos);
    EXPECT_EQ(Fault(Svg(size, "<rect width='9' height='9' fill='url(#gone)'/>")),
              "refers to #gone, which does not exist");
    EXPECT_EQ(Fault(Svg(size, "<image href='/etc/passwd'/>")), "refers to another file: /etc/passwd");
    EXPECT_EQ(Fault(Svg("viewBox='0 0 9 9'", shape)), "the <svg> element needs a width and a height in pixels");
    EXPECT_EQ(Fault(Svg(size + " data-pivot='0.5'", shape)), "data-pivot needs 2 numbers, not \"0.5\"");
    EXPECT_EQ(Fault(Svg(size, "")), "shows nothing");
}

TEST(Atlas, PicturesBorrowFromEachOtherWithoutTheirIdsMeeting) {
    // The process number keeps test runs at the same time out of each other's files.
    const std::filesystem::path assets = testing::TempDir() + "borrowing" + std::to_string(getpid());
    const auto draw = [&](const std::string& name, const std::string& shapes) {
        std::filesystem::create_directories((assets / name).parent_path());
        std::ofstream(assets / name) << R"(<svg xmlns="http://www.w3.org/2000/svg" width="2" height="1">)" << shapes
                                     << "</svg>";
    };
    draw("Red.svg", R"(<rect id="a" width="1" height="1" fill="#F00"/>)");
    // Uses the id "a" as Red.svg does, and lies in a folder of its own though the others refer to
    // it by its bare name.
    draw("Bundles/remote/far/Blue.svg",
         R"(<defs><rect id="a" width="1" height="1" fill="#00F"/><rect id="b" width="1" height="1"/></defs>)"
         R"(<use href="#a"/>)");
    draw("Both.svg", R"(<use href="Red.svg#a"/><use href="Blue.svg" x="1"/>)");
    // "?a=b" puts b in the place of a for this one use. As b has no fill it is painted black, and
    // the first use of the same file must stay blue.
    draw("Exchanged.svg", R"(<use href="Blue.svg"/><use href="Blue.svg?a=b" x="1"/>)");
    draw("Lost.svg", R"(<use href="Nowhere.svg"/>)");
    draw("LostPart.svg", R"(<use href="Blue.svg?c=b"/>)");

    const Atlas::Composed both = Atlas::Compose(assets / "Both.svg", assets);
    // Render gives a Canvas with red above blue, the other way round than the Picture that Trim
    // returns, so 0xFFFF0000 is red here.
    EXPECT_EQ(Atlas::Render(both.svg, Atlas::ReadFrame(both.svg), 1).pixels, (std::vector{0xFFFF0000u, 0xFF0000FFu}));
    EXPECT_EQ(both.borrowed.size(), 2u);
    const std::string exchanged = Atlas::Compose(assets / "Exchanged.svg", assets).svg;
    EXPECT_EQ(Atlas::Render(exchanged, Atlas::ReadFrame(exchanged), 1).pixels, (std::vector{0xFF0000FFu, 0xFF000000u}));
    EXPECT_THROW(Atlas::Compose(assets / "Lost.svg", assets), std::runtime_error);
    EXPECT_THROW(Atlas::Compose(assets / "LostPart.svg", assets), std::runtime_error);
    std::filesystem::remove_all(assets);
}
