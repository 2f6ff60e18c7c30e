#pragma once

#include <future>

#include "engine/content/ContentFile.h"
#include "engine/drawing/Texture.h"

struct SDL_Surface;

namespace Engine {

// A texture that comes from a picture file. It is read in the background as soon as something wants it, in view or not,
// and gives its memory back when it has fallen out of use.
class AtlasPage : public Texture {
public:
    // Beyond so many bytes, the pages that were wanted longest ago go. What the present frame wants always stays.
    static constexpr std::size_t Budget = 250'000'000;

    explicit AtlasPage(ContentFile file);
    ~AtlasPage() override;

    void Want() override;
    // Waits for the file if it must.
    SDL_Texture* Ready() override;
    // From 0 to 1, at a pixel from the upper left. The same without a window.
    float AlphaAt(int x, int y);

    // After each frame in a window: takes in some of the pages that have been read.
    static void Step();
    // The next frames wait for all that they want: a new scene's, while its loading screen still covers it.
    static void Hurry();
    // What nothing has wanted since the last call.
    static void UnloadUnused();
    static std::size_t BytesLoaded();

private:
    using Pixels = std::shared_ptr<SDL_Surface>;

    static Pixels Read(const ContentFile& file);
    static void ReadAhead();
    static void KeepToBudget();
    std::size_t Bytes() const;

    ContentFile file;
    std::future<Pixels> reading;
    bool queued = false;
    bool broken = false;
    std::int64_t lastWanted = -1;  // a frame
    std::vector<std::uint8_t> opacity;
};

}  // namespace Engine
