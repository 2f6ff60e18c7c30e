#include "engine/drawing/Sprite.h"

#include <SDL.h>
#include <SDL_image.h>

#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>

#include "engine/Game.h"
#include "engine/drawing/Screen.h"
#include "engine/register/JsonText.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"

REGISTER_CLASS(Engine::Sprite)

namespace Engine {

// The pictures of one folder, rendered by the build at two sizes. Read when the first of them is needed; the pages
// themselves are read when something is drawn with them.
class Atlas {
public:
    static Atlas* Named(const std::string& name);
    // Which of the renderings suits the screen, changed by every reset.
    static int Current();
    static Object* LoadSprite(const std::string& path);
    static void Reset();

    bool Find(const std::string& sprite, int size, Sprite::Frame& frame);
    float Alpha(const std::string& sprite, Vector2 point);

private:
    struct Entry {
        int page;
        Sprite::Frame frame;
        Vector2 size, pivot;
        Sprite::Edges border;
    };
    struct Rendering {
        std::vector<std::string> files;
        std::vector<std::unique_ptr<Texture>> pages;
        std::unordered_map<std::string, Entry> sprites;
    };
    struct Opacity {  // of one page, for pointers that must hit what can be seen
        int width = 0, height = 0;
        std::vector<std::uint8_t> values;
    };

    bool Read(const std::string& name, int size);

    static inline auto& atlases = *new std::map<std::string, std::unique_ptr<Atlas>>;
    static inline int epoch = 0;
    Rendering renderings[2];
    std::map<int, Opacity> opacities;
};

namespace {

[[maybe_unused]] const bool loads = [] {
    Resources::AddLoader(ClassOf<Sprite>(), &Atlas::LoadSprite);
    Game::AddReset(&Atlas::Reset);
    return true;
}();

Vector2 PairOf(const Json& json) {
    return {json.at(0).get<float>(), json.at(1).get<float>()};
}

}  // namespace

Atlas* Atlas::Named(const std::string& name) {
    if (const auto found = atlases.find(name); found != atlases.end()) return found->second.get();
    auto atlas = std::make_unique<Atlas>();
    if (!atlas->Read(name, 0)) return nullptr;  // it may still come with a bundle
    if (!atlas->Read(name, 1)) atlas->renderings[1].sprites.clear();
    return (atlases[name] = std::move(atlas)).get();
}

bool Atlas::Read(const std::string& name, int size) {
    const std::string file = Resources::FileOf(name + "@" + std::to_string(size + 1) + ".json");
    if (file.empty()) return false;
    const std::string folder = file.substr(0, file.rfind('/') + 1);
    Rendering& rendering = renderings[size];
    try {
        std::stringstream text;
        text << std::ifstream(file).rdbuf();
        const Json json = ParseJson(text.str());
        const float scale = json.at("scale").get<float>();
        for (const Json& page : json.at("pages")) {
            rendering.files.push_back(folder + page.get<std::string>());
            rendering.pages.push_back(std::make_unique<Texture>());
            rendering.pages.back()->SetFile(rendering.files.back(), 0, 0);
        }
        for (const auto& [key, value] : json.at("sprites").items()) {
            Entry entry;
            entry.page = value.at("page").get<int>();
            entry.frame.texture = rendering.pages.at(entry.page).get();
            entry.frame.pixels = {{value.at("x").get<float>(), value.at("y").get<float>()},
                                  {value.at("w").get<float>(), value.at("h").get<float>()}};
            entry.size = PairOf(value.at("size"));
            entry.pivot = PairOf(value.at("pivot"));
            entry.frame.inside = {PairOf(value.at("offset")) / entry.size,
                                  entry.frame.pixels.size / scale / entry.size};
            const Json& border = value.at("border");
            entry.border = {border.at(0).get<float>(), border.at(1).get<float>(), border.at(2).get<float>(),
                            border.at(3).get<float>()};
            rendering.sprites.emplace(key, entry);
        }
    } catch (const std::exception& error) {
        Log::Error(file + ": " + error.what());
        return false;
    }
    return true;
}

int Atlas::Current() {
    // A board fills the width of a tall screen, and the height of one that is no taller than 4 by 3.
    const float scale =
        std::min(Screen::Size().x / Screen::Reference.x, Screen::Size().y / (Screen::Reference.x * 4 / 3));
    return epoch * 2 + (scale > 1.15f ? 1 : 0);
}

void Atlas::Reset() {
    atlases.clear();
    epoch++;
}

bool Atlas::Find(const std::string& sprite, int size, Sprite::Frame& frame) {
    Rendering& rendering = renderings[renderings[size].sprites.empty() ? 0 : size];
    const auto found = rendering.sprites.find(sprite);
    if (found == rendering.sprites.end()) return false;
    frame = found->second.frame;
    return true;
}

float Atlas::Alpha(const std::string& sprite, Vector2 point) {
    const auto found = renderings[0].sprites.find(sprite);
    if (found == renderings[0].sprites.end()) return 1;
    const Entry& entry = found->second;
    const auto [opacity, isNew] = opacities.try_emplace(entry.page);
    Opacity& page = opacity->second;
    if (isNew) {
        SDL_Surface* loaded = IMG_Load(renderings[0].files[entry.page].c_str());
        SDL_Surface* surface = loaded ? SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
        SDL_FreeSurface(loaded);
        if (surface) {
            page.width = surface->w;
            page.height = surface->h;
            page.values.resize(std::size_t(surface->w) * surface->h);
            for (int y = 0; y < surface->h; y++) {
                const auto* row = static_cast<const std::uint8_t*>(surface->pixels) + std::size_t(y) * surface->pitch;
                for (int x = 0; x < surface->w; x++) page.values[std::size_t(y) * page.width + x] = row[x * 4 + 3];
            }
            SDL_FreeSurface(surface);
        }
    }
    if (page.values.empty()) return 1;
    const Vector2 inside = (point - entry.frame.inside.min) / entry.frame.inside.size;
    if (inside.x < 0 || inside.y < 0 || inside.x >= 1 || inside.y >= 1) return 0;
    const Area& pixels = entry.frame.pixels;
    const int x = std::clamp(int(pixels.min.x + inside.x * pixels.size.x), 0, page.width - 1);
    const int y = std::clamp(int(pixels.min.y + (1 - inside.y) * pixels.size.y), 0, page.height - 1);
    return page.values[std::size_t(y) * page.width + x] / 255.0f;
}

// "Art/Board/TileRed": the sprite TileRed of the atlas Art/Board.
Object* Atlas::LoadSprite(const std::string& path) {
    const std::size_t slash = path.rfind('/');
    if (slash == std::string::npos) return nullptr;
    Atlas* atlas = Named(path.substr(0, slash));
    if (!atlas) return nullptr;
    const std::string name = path.substr(slash + 1);
    const auto found = atlas->renderings[0].sprites.find(name);
    if (found == atlas->renderings[0].sprites.end()) return nullptr;
    auto* sprite = new Sprite;
    sprite->SetName(name);
    sprite->atlas = path.substr(0, slash);
    sprite->size = found->second.size;
    sprite->pivot = found->second.pivot;
    sprite->border = found->second.border;
    return sprite;
}

Sprite* Sprite::Make(Texture* texture, Vector2 pivot) {
    Sprite* sprite = CreateAsset<Sprite>();
    sprite->size = {texture->Width(), texture->Height()};
    sprite->pivot = pivot;
    sprite->frame = {texture, {{0, 0}, sprite->size}, {{0, 0}, {1, 1}}};
    return sprite;
}

bool Sprite::HasBorder() const {
    return border.left > 0 || border.bottom > 0 || border.right > 0 || border.top > 0;
}

const Sprite::Frame& Sprite::Picture() const {
    if (atlas.empty()) return frame;
    if (const int current = Atlas::Current(); rendering != current) {
        rendering = current;
        frame = {};
        if (Atlas* from = Atlas::Named(atlas)) from->Find(Name(), current % 2, frame);
    }
    return frame;
}

float Sprite::AlphaAt(Vector2 point) const {
    if (atlas.empty()) return 1;
    Atlas* from = Atlas::Named(atlas);
    return from ? from->Alpha(Name(), point) : 1;
}

}  // namespace Engine
