// atlas ASSETS SOURCE OUTPUT CACHE
// Turns a folder of SVG pictures into an atlas at two sizes: OUTPUT/<folder>@1.json and @2.json with their pages.
// CACHE keeps the rendered pictures, so that only those that changed are rendered again.
//
// atlas ASSETS PICTURE
// Prints one picture with all that it borrows from others, for any program that shows SVG.

#include <malloc.h>
#include <png.h>
#include <zlib.h>
#define STB_RECT_PACK_IMPLEMENTATION
#include <stb/stb_rect_pack.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <future>
#include <iostream>
#include <limits>
#include <memory>
#include <mutex>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>
#include <thread>

#include "Composer.h"
#include "Picture.h"
#include "Pieces.h"

namespace fs = std::filesystem;
using namespace Atlas;

namespace {

constexpr double Scales[] = {1, 1.6};
constexpr char Version[] = "1";  // part of the cache's names: raise it when pictures come out differently

struct Sprite {
    std::string name;
    Frame frame;
    std::set<fs::path> borrowed;
    Picture pictures[std::size(Scales)];
};

uint64_t Hash(const std::string& text) {
    uint64_t hash = 14695981039346656037u;
    for (unsigned char letter : text) hash = (hash ^ letter) * 1099511628211u;
    return hash;
}

// The cache is compressed, and quickly: as they are, all pictures together would take gigabytes.
using CacheFile = std::unique_ptr<gzFile_s, decltype(&gzclose)>;

bool LoadCached(const fs::path& path, Picture& picture, int canvasHeight) {
    const CacheFile file(gzopen(path.c_str(), "rb"), gzclose);
    int header[5];
    if (!file || gzfread(header, sizeof header, 1, file.get()) != 1 || header[4] != canvasHeight) return false;
    picture = {header[0], header[1], header[2], header[3], {}};
    picture.pixels.resize(size_t(picture.width + 2 * Padding) * (picture.height + 2 * Padding));
    return gzfread(picture.pixels.data(), 4, picture.pixels.size(), file.get()) == picture.pixels.size();
}

void SaveCached(const fs::path& path, const Picture& picture, int canvasHeight) {
    const CacheFile file(gzopen(path.c_str(), "wb1"), gzclose);
    if (!file) return;
    const int header[] = {picture.x, picture.y, picture.width, picture.height, canvasHeight};
    gzfwrite(header, sizeof header, 1, file.get());
    gzfwrite(picture.pixels.data(), 4, picture.pixels.size(), file.get());
}

Picture MakePicture(const std::string& svg, const Frame& frame, double scale, const fs::path& cached) {
    Picture picture;
    if (LoadCached(cached, picture, PixelsFor(frame.height, frame, scale))) return picture;
    const Canvas canvas = Render(svg, frame, scale);
    const bool stretched = std::ranges::any_of(frame.border, [](double edge) { return edge > 0; });
    picture = Trim(canvas, stretched);
    SaveCached(cached, picture, canvas.height);
    return picture;
}

// Gives the names of the cache files that the sprite uses.
std::vector<std::string> MakeSprite(const fs::path& assets, const fs::path& source, const fs::path& cache,
                                    Sprite& sprite) {
    const auto [svg, borrowed] = Compose(source, assets);
    sprite.borrowed = borrowed;
    sprite.name = source.stem();
    sprite.frame = ReadFrame(svg);
    std::ostringstream key;
    key << sprite.name << '-' << std::hex << Hash(Version + svg);
    std::vector<std::string> used;
    std::future<Picture> pictures[std::size(Scales)];
    for (size_t i = 0; i < std::size(Scales); ++i) {
        used.push_back(key.str() + "@" + std::to_string(i + 1));
        pictures[i] = std::async(std::launch::async, MakePicture, svg, sprite.frame, Scales[i], cache / used.back());
    }
    for (size_t i = 0; i < std::size(Scales); ++i) sprite.pictures[i] = pictures[i].get();
    return used;
}

// Places what fits onto one page and gives its size; the rest keeps was_packed = 0.
std::pair<int, int> FillPage(std::vector<stbrp_rect>& rects) {
    std::vector<stbrp_node> nodes(PageSize);
    auto pack = [&](int width, int height) {
        stbrp_context context;
        stbrp_init_target(&context, width, height, nodes.data(), width);
        return stbrp_pack_rects(&context, rects.data(), int(rects.size()));
    };
    for (int size = 128; !pack(size, size) && size < PageSize;) size += 128;
    int width = 0, height = 0;
    for (const stbrp_rect& rect : rects)
        if (rect.was_packed) width = std::max(width, rect.x + rect.w), height = std::max(height, rect.y + rect.h);
    return {width, height};
}

void WritePage(const fs::path& path, int width, int height, const std::vector<uint32_t>& pixels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(width);
    image.height = png_uint_32(height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    if (!png_image_write_to_file(&image, path.c_str(), 0, pixels.data(), 0, nullptr))
        throw std::runtime_error(path.string() + ": " + image.message);
}

// The game loads whole pages. A large picture gets its own, so that it takes memory only while it is shown.
bool StandsAlone(const Sprite& sprite) {
    return sprite.pictures[0].width * sprite.pictures[0].height > 300 * 300;
}

// Adds the pages that these sprites need to the atlas. Their files are written side by side.
void WritePages(const fs::path& base, size_t size, const std::vector<const Sprite*>& sprites,
                nlohmann::ordered_json& atlas, std::vector<std::future<void>>& writing) {
    std::vector<std::pair<const Sprite*, Piece>> pieces;
    std::vector<stbrp_rect> rects;
    for (const Sprite* sprite : sprites)
        for (const Piece& piece : Cut(sprite->pictures[size])) {
            rects.push_back({int(pieces.size()), RoomFor(piece.width), RoomFor(piece.height), 0, 0, 0});
            pieces.emplace_back(sprite, piece);
        }
    while (!rects.empty()) {
        const size_t page = atlas["pages"].size();
        const auto [width, height] = FillPage(rects);
        std::vector<uint32_t> pixels(size_t(width) * height);
        for (const stbrp_rect& rect : rects) {
            if (!rect.was_packed) continue;
            const auto& [sprite, piece] = pieces[size_t(rect.id)];
            const Picture& picture = sprite->pictures[size];
            Paste(picture, piece, &pixels[size_t(rect.y) * width + rect.x], width);
            const double across = PixelsFor(sprite->frame.width, sprite->frame, Scales[size]);
            const double up = PixelsFor(sprite->frame.height, sprite->frame, Scales[size]);
            const int left = picture.x + piece.x, bottom = picture.y + piece.y + piece.height;
            atlas["sprites"][sprite->name]["pieces"].push_back(
                {{"page", page},
                 {"pixels", {rect.x + Margin, rect.y + Margin, piece.width, piece.height}},
                 {"inside", {left / across, 1 - bottom / up, piece.width / across, piece.height / up}}});
        }
        std::erase_if(rects, [](const stbrp_rect& rect) { return rect.was_packed; });
        const fs::path file = base.string() + (page ? "-" + std::to_string(page) : "") + ".png";
        writing.push_back(std::async(std::launch::async, WritePage, file, width, height, std::move(pixels)));
        atlas["pages"].push_back(file.filename());
    }
}

void WriteAtlas(const fs::path& output, const std::string& name, size_t size, const std::vector<Sprite>& sprites) {
    const fs::path base = output / (name + "@" + std::to_string(size + 1));
    nlohmann::ordered_json atlas{{"pages", nlohmann::json::array()}, {"sprites", nlohmann::json::object()}};
    std::vector<const Sprite*> together;
    for (const Sprite& sprite : sprites) {
        const Frame& frame = sprite.frame;
        atlas["sprites"][sprite.name] = {
            {"size", {frame.width, frame.height}}, {"pivot", frame.pivot}, {"border", frame.border}};
        if (!StandsAlone(sprite)) together.push_back(&sprite);
    }
    std::vector<std::future<void>> writing;
    WritePages(base, size, together, atlas, writing);
    for (const Sprite& sprite : sprites)
        if (StandsAlone(sprite)) WritePages(base, size, {&sprite}, atlas, writing);
    for (auto& page : writing) page.get();
    std::ofstream(base.string() + ".json") << atlas.dump() << '\n';
    // Pages of an earlier build would be packed into bundles too.
    for (size_t page = atlas["pages"].size(); fs::remove(base.string() + "-" + std::to_string(page) + ".png");) ++page;
}

// The checkout may lie in a folder like "My Games".
std::string AsInMakefile(const fs::path& path) {
    std::string name;
    for (const char letter : path.string()) {
        if (letter == ' ' || letter == '#') name += '\\';
        if (letter == '$') name += '$';
        name += letter;
    }
    return name;
}

// Tells the build which files the atlas is made of. Its own are named too: an empty list counts as never built.
void WriteDependencies(const fs::path& file, const fs::path& atlas, const std::vector<fs::path>& own,
                       const std::vector<Sprite>& sprites) {
    std::ofstream list(file);
    list << AsInMakefile(atlas) << ':';
    for (const fs::path& picture : own) list << ' ' << AsInMakefile(picture);
    for (const Sprite& sprite : sprites)
        for (const fs::path& other : sprite.borrowed) list << ' ' << AsInMakefile(other);
    list << '\n';
}

int PrintPicture(const fs::path& assets, const fs::path& picture) try {
    std::cout << Compose(picture, assets).svg;
    return 0;
} catch (const std::exception& error) {
    std::cerr << picture.string() << ": error: " << error.what() << '\n';
    return 1;
}

// Each picture passes through many canvases of megabytes. The system would have to clear each of them anew, which takes
// longer than drawing, so the memory is kept and used again.
void KeepMemory() {
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, std::numeric_limits<int>::max());
    mallopt(M_ARENA_MAX, 1);
}

}  // namespace

int main(int count, char** arguments) {
    KeepMemory();
    if (count == 3) return PrintPicture(arguments[1], arguments[2]);
    if (count != 5) {
        std::cerr << "usage: atlas ASSETS SOURCE OUTPUT CACHE, or atlas ASSETS PICTURE\n";
        return 2;
    }
    const fs::path assets = arguments[1], source = arguments[2], output = arguments[3], cache = arguments[4];
    fs::create_directories(output);
    fs::create_directories(cache);

    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(source))
        if (entry.path().extension() == ".svg") files.push_back(entry.path());
    std::ranges::sort(files);

    std::vector<Sprite> sprites(files.size());
    std::set<std::string> used;
    std::mutex lock;
    std::atomic<size_t> next = 0;
    std::atomic<bool> failed = false;
    auto work = [&] {
        for (size_t i = next++; i < files.size(); i = next++) {
            try {
                auto names = MakeSprite(assets, files[i], cache, sprites[i]);
                std::lock_guard guard(lock);
                used.insert(names.begin(), names.end());
            } catch (const std::exception& error) {
                std::lock_guard guard(lock);
                std::cerr << files[i].string() << ": error: " << error.what() << '\n';
                failed = true;
            }
        }
    };
    {
        std::vector<std::jthread> threads;
        for (size_t i = 0; i < std::min<size_t>(files.size(), 3); ++i) threads.emplace_back(work);
    }
    if (failed) return 1;

    try {
        auto large = std::async(std::launch::async, [&] { WriteAtlas(output, source.filename(), 1, sprites); });
        WriteAtlas(output, source.filename(), 0, sprites);
        large.get();
    } catch (const std::exception& error) {
        std::cerr << "error: " << error.what() << '\n';
        return 1;
    }
    for (const auto& entry : fs::directory_iterator(cache))
        if (entry.is_regular_file() && !used.contains(entry.path().filename())) fs::remove(entry.path());
    WriteDependencies(cache / "borrowed.d", output / (source.filename().string() + "@1.json"), files, sprites);
}
