#include "engine/drawing/Sprite.h"

#include <nlohmann/json.hpp>

#include "engine/drawing/AtlasPage.h"
#include "engine/drawing/Screen.h"
#include "engine/register/JsonText.h"
#include "engine/register/Register.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

REGISTER_CLASS(Engine::Sprite)

namespace Engine {

// The pictures of one folder, rendered by the build at two sizes. It lives as long as any of its sprites.
class Atlas {
public:
    static Object* LoadSprite(const std::string& path);

private:
    struct Entry {
        Vector2 size{0, 0}, pivot{0, 0};
        Sprite::Edges border;
        std::vector<Sprite::Frame> small, large;
    };

    static std::shared_ptr<Atlas> Named(const std::string& name);
    bool Read(const std::string& name, std::vector<Sprite::Frame> Entry::*pieces);

    std::vector<std::unique_ptr<AtlasPage>> pages;
    std::unordered_map<std::string, Entry> sprites;
};

namespace {

[[maybe_unused]] const bool loads = (Resources::AddLoader(ClassOf<Sprite>(), &Atlas::LoadSprite), true);

// From these magnifications on the small rendering looks soft: on a board, and in the depth of a scene, where the large
// one costs far more.
constexpr float SoftOnScreen = 1.15f, SoftInDepth = 1.4f;

Vector2 PairOf(const Json& json, std::size_t first = 0) {
    return {json.at(first).get<float>(), json.at(first + 1).get<float>()};
}

bool ScreenWantsLarge() {
    // A board fills the width of a tall screen, and the height of one that is no taller than 4 by 3.
    const Vector2 scale = Screen::Size() / Vector2(Screen::Reference.x, Screen::Reference.x * 4 / 3);
    return std::min(scale.x, scale.y) > SoftOnScreen && Screen::QualityLevel() == Screen::BestQuality;
}

}  // namespace

std::shared_ptr<Atlas> Atlas::Named(const std::string& name) {
    static auto& byFile = *new std::map<std::string, std::weak_ptr<Atlas>>;
    const ContentFile file = ContentFile::Find(name + "@1.json");
    if (!file) return nullptr;  // it may still come with a bundle
    if (auto known = byFile[file.path].lock()) return known;
    auto atlas = std::make_shared<Atlas>();
    if (!atlas->Read(name + "@1.json", &Entry::small)) return nullptr;
    if (ContentFile::Find(name + "@2.json")) atlas->Read(name + "@2.json", &Entry::large);
    byFile[file.path] = atlas;
    return atlas;
}

bool Atlas::Read(const std::string& name, std::vector<Sprite::Frame> Entry::*pieces) try {
    const Json json = ParseJson(ContentFile::Find(name).Read().value_or(""));
    std::vector<AtlasPage*> own;
    for (const Json& page : json.at("pages")) {
        const std::string picture = Files::Join(Files::FolderOf(name), page.get<std::string>());
        pages.push_back(std::make_unique<AtlasPage>(ContentFile::Find(picture)));
        own.push_back(pages.back().get());
    }
    for (const auto& [sprite, value] : json.at("sprites").items()) {
        Entry& entry = sprites[sprite];
        entry.size = PairOf(value.at("size"));
        entry.pivot = PairOf(value.at("pivot"));
        const Vector2 low = PairOf(value.at("border")), high = PairOf(value.at("border"), 2);
        entry.border = {low.x, low.y, high.x, high.y};
        for (const Json& piece : value.at("pieces")) {
            const Json &pixels = piece.at("pixels"), &inside = piece.at("inside");
            (entry.*pieces)
                .push_back({own.at(piece.at("page").get<std::size_t>()),
                            {PairOf(pixels), PairOf(pixels, 2)},
                            {PairOf(inside), PairOf(inside, 2)}});
        }
    }
    return true;
} catch (const std::exception& error) {
    Log::Error(name + ": " + error.what());
    return false;
}

// "Art/Board/TileRed": the sprite TileRed of the atlas Art/Board.
Object* Atlas::LoadSprite(const std::string& path) {
    const std::size_t slash = path.rfind('/');
    const std::shared_ptr<Atlas> atlas = slash == std::string::npos ? nullptr : Named(path.substr(0, slash));
    if (!atlas) return nullptr;
    const auto found = atlas->sprites.find(path.substr(slash + 1));
    if (found == atlas->sprites.end() || found->second.small.empty()) return nullptr;
    const Entry& entry = found->second;
    auto* sprite = new Sprite;
    sprite->atlas = atlas;
    sprite->size = entry.size;
    sprite->pivot = entry.pivot;
    sprite->border = entry.border;
    sprite->small = entry.small;
    sprite->large = entry.large;
    return sprite;
}

Sprite* Sprite::Make(Texture* texture, Vector2 pivot) {
    Sprite* sprite = CreateAsset<Sprite>();
    sprite->size = {texture->Width(), texture->Height()};
    sprite->pivot = pivot;
    sprite->small = {{texture, {{0, 0}, sprite->size}, {{0, 0}, {1, 1}}}};
    return sprite;
}

bool Sprite::HasBorder() const {
    return border.left > 0 || border.bottom > 0 || border.right > 0 || border.top > 0;
}

std::span<const Sprite::Frame> Sprite::Pieces() const {
    return !large.empty() && ScreenWantsLarge() ? large : small;
}

std::span<const Sprite::Frame> Sprite::PiecesAt(float magnification) const {
    if (large.empty() || magnification <= SoftInDepth || !ScreenWantsLarge()) return small;
    for (const Frame& piece : large) piece.texture->Want();
    return std::ranges::all_of(large, [](const Frame& piece) { return piece.texture->IsLoaded(); }) ? large : small;
}

float Sprite::AlphaAt(Vector2 point) const {
    if (!atlas) return 1;
    for (const Frame& piece : small) {
        const Vector2 inside = (point - piece.inside.min) / piece.inside.size;
        if (inside.x < 0 || inside.y < 0 || inside.x >= 1 || inside.y >= 1) continue;
        const Vector2 pixel = piece.pixels.min + Vector2(inside.x, 1 - inside.y) * piece.pixels.size;
        return static_cast<AtlasPage*>(piece.texture)->AlphaAt(int(pixel.x), int(pixel.y));
    }
    return 0;
}

}  // namespace Engine
