#pragma once

#include <cstdint>
#include <vector>

#include "engine/content/Resources.h"

struct SDL_Texture;

namespace Engine {

// Pixels for drawing: a page of an atlas, a film's picture, what a camera drew. The graphics memory is only filled when
// something is drawn with it, so without a window a texture costs nothing.
class Texture : public Asset {
public:
    ~Texture() override;

    int Width() const { return width; }
    int Height() const { return height; }

    // Four bytes a pixel (red, green, blue, alpha), rows from the top.
    void SetPixels(int width, int height, std::vector<std::uint8_t> rgba);
    // The same for a part of it, from the upper left.
    void SetPixels(int x, int y, int width, int height, const std::vector<std::uint8_t>& rgba);

    // Something that may be seen soon is drawn with it.
    virtual void Want() {}
    bool IsLoaded() const { return texture != nullptr; }
    // None when there is nothing to draw on, or its file is broken.
    virtual SDL_Texture* Ready();
    // Gives the graphics memory back; the next use fills it again.
    void Unload();
    static void UnloadAll();
    // Whether its colours are already weakened by their alpha, as in everything that was drawn onto a clear ground.
    virtual bool IsPremultiplied() const { return false; }

protected:
    bool Create(int access);  // empty, in its size

    int width = 0;
    int height = 0;
    SDL_Texture* texture = nullptr;

private:
    std::vector<std::uint8_t> pixels;
    bool broken = false;

    BOOST_DESCRIBE_CLASS(Texture, (Asset), (), (), ())
};

// What a camera draws into in place of the screen. It keeps its picture until it is cleared.
class RenderTexture : public Texture {
public:
    void SetSize(int width, int height);
    // Throws away what was drawn: clear again.
    void Discard();

    SDL_Texture* Ready() override;
    bool IsPremultiplied() const override { return true; }

    BOOST_DESCRIBE_CLASS(RenderTexture, (Texture), (), (), (width, height))
};

}  // namespace Engine
