#include "engine/drawing/AtlasPage.h"

#include <SDL.h>
#include <SDL_image.h>

#include <deque>

#include "engine/drawing/Window.h"
#include "engine/system/Log.h"

namespace Engine {
namespace {

constexpr std::size_t ReadAtOnce = 3;
constexpr std::size_t BytesInFrame = 4'000'000;
constexpr int HurriedFrames = 3;  // a scene makes much of what it shows in its first frames

struct Pages {
    std::vector<AtlasPage*> all;
    std::deque<AtlasPage*> queue;  // wanted, and not there yet
    std::int64_t frame = 0;
    std::int64_t lastRelease = 0;
    int hurriedFrames = 0;
};

// Never freed, since the last pages go when the program ends.
Pages& ThePages() {
    static auto& pages = *new Pages;
    return pages;
}

// Pictures that are drawn much smaller than they are would flicker: OpenGL then takes them from smaller copies. SDL has
// no word for it, so OpenGL is told directly; other renderers go without.
void MakeSmallerCopies(SDL_Renderer* renderer, SDL_Texture* texture) {
    constexpr unsigned texture2d = 0x0DE1, minFilter = 0x2801, maxLevel = 0x813D, lodBias = 0x8501;
    constexpr int linearMipmapLinear = 0x2703;
    SDL_RendererInfo info;
    if (SDL_GetRendererInfo(renderer, &info) != 0 || std::string_view(info.name) != "opengl") return;
    const auto generate = reinterpret_cast<void (*)(unsigned)>(SDL_GL_GetProcAddress("glGenerateMipmap"));
    const auto set = reinterpret_cast<void (*)(unsigned, unsigned, int)>(SDL_GL_GetProcAddress("glTexParameteri"));
    const auto setReal =
        reinterpret_cast<void (*)(unsigned, unsigned, float)>(SDL_GL_GetProcAddress("glTexParameterf"));
    if (!generate || !set || !setReal || SDL_GL_BindTexture(texture, nullptr, nullptr) != 0) return;
    set(texture2d, maxLevel, 2);          // further down, neighbours in an atlas would run into each other
    setReal(texture2d, lodBias, -0.75f);  // down to about 0.6 of its size a picture stays as sharp as it is
    set(texture2d, minFilter, linearMipmapLinear);
    generate(texture2d);
    SDL_GL_UnbindTexture(texture);
}

[[maybe_unused]] const bool releases = (Resources::AddReleaser(&AtlasPage::UnloadUnused), true);

}  // namespace

AtlasPage::AtlasPage(ContentFile file) : file(std::move(file)) {
    ThePages().all.push_back(this);
}

AtlasPage::~AtlasPage() {
    std::erase(ThePages().all, this);
    std::erase(ThePages().queue, this);
}

// Also called by other threads.
AtlasPage::Pixels AtlasPage::Read(const ContentFile& file) {
    const std::string bytes = file.Read().value_or("");
    const Pixels loaded(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1), &SDL_FreeSurface);
    if (!loaded || loaded->format->format == SDL_PIXELFORMAT_RGBA32) return loaded;
    return {SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_RGBA32, 0), &SDL_FreeSurface};
}

void AtlasPage::Want() {
    lastWanted = ThePages().frame;
    if (texture || queued || broken || !Window::IsOpen()) return;
    queued = true;
    ThePages().queue.push_back(this);
    ReadAhead();
}

void AtlasPage::ReadAhead() {
    [[maybe_unused]] static const int started = IMG_Init(IMG_INIT_PNG);  // before threads would race for it
    const auto& queue = ThePages().queue;
    for (std::size_t i = 0; i < std::min(queue.size(), ReadAtOnce); i++) {
        if (!queue[i]->reading.valid()) queue[i]->reading = std::async(std::launch::async, &Read, queue[i]->file);
    }
}

SDL_Texture* AtlasPage::Ready() {
    lastWanted = ThePages().frame;
    SDL_Renderer* renderer = Window::Renderer();
    if (texture || broken || !renderer) return texture;
    const Pixels pixels = reading.valid() ? reading.get() : Read(file);
    if (std::exchange(queued, false)) std::erase(ThePages().queue, this);
    ReadAhead();
    if (pixels) {
        width = pixels->w;
        height = pixels->h;
    }
    broken = !pixels || !Create(SDL_TEXTUREACCESS_STATIC);
    if (broken) {
        Log::Error("Picture cannot be drawn: " + file.path);
        return nullptr;
    }
    SDL_UpdateTexture(texture, nullptr, pixels->pixels, pixels->pitch);
    MakeSmallerCopies(renderer, texture);
    return texture;
}

float AtlasPage::AlphaAt(int x, int y) {
    if (opacity.empty()) {
        const Pixels pixels = broken ? nullptr : Read(file);
        if (!pixels) return 1;
        width = pixels->w;
        height = pixels->h;
        opacity.reserve(std::size_t(width) * height);
        for (int row = 0; row < height; row++) {
            const auto* bytes = static_cast<const std::uint8_t*>(pixels->pixels) + std::size_t(row) * pixels->pitch;
            for (int column = 0; column < width; column++) opacity.push_back(bytes[column * 4 + 3]);
        }
    }
    return opacity[std::size_t(std::clamp(y, 0, height - 1)) * width + std::clamp(x, 0, width - 1)] / 255.0f;
}

void AtlasPage::Step() {
    Pages& pages = ThePages();
    const bool hurries = pages.hurriedFrames > 0;
    if (hurries) pages.hurriedFrames--;
    ReadAhead();
    for (std::size_t taken = 0; !pages.queue.empty();) {
        AtlasPage* next = pages.queue.front();
        const bool isRead = next->reading.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        if (!hurries && (!isRead || taken > BytesInFrame)) break;
        next->Ready();
        taken += next->Bytes();
    }
    KeepToBudget();
    pages.frame++;
}

void AtlasPage::Hurry() {
    ThePages().hurriedFrames = HurriedFrames;
}

void AtlasPage::KeepToBudget() {
    const auto age = [](const AtlasPage* page) { return page->texture ? ThePages().frame - page->lastWanted : 0; };
    while (BytesLoaded() > Budget) {
        AtlasPage* oldest = std::ranges::max(ThePages().all, {}, age);
        if (age(oldest) == 0) return;
        oldest->Unload();
    }
}

// What two scenes share stays, and so does what the last frame has shown.
void AtlasPage::UnloadUnused() {
    Pages& pages = ThePages();
    for (AtlasPage* page : pages.all) {
        if (page->lastWanted >= std::min(pages.lastRelease, pages.frame - 1)) continue;
        page->Unload();
        page->opacity = std::vector<std::uint8_t>();
    }
    pages.lastRelease = pages.frame;
}

// With the two smaller copies.
std::size_t AtlasPage::Bytes() const {
    return texture ? std::size_t(width) * height * 4 * 21 / 16 : 0;
}

std::size_t AtlasPage::BytesLoaded() {
    std::size_t bytes = 0;
    for (const AtlasPage* page : ThePages().all) bytes += page->Bytes();
    return bytes;
}

}  // namespace Engine
