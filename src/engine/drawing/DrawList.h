#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/Math.h"

struct SDL_Rect;

namespace Engine {

class Batches;
class Camera;
class Mask;
class Sprite;
class TextLayout;
class Texture;

// What a thing is drawn over: sorting layer first, then order, distance (nearer is in front) and queue. Equals follow
// the hierarchy: the later one is in front.
struct DrawPlace {
    int sortingLayer = 0;
    int order = 0;
    int queue = 3000;    // of a material
    float distance = 0;  // from the camera: camera.DistanceTo(position)
    int layer = 0;       // of the scene object, for masks
    bool glow = false;   // adds light to what lies behind, in place of covering it
    bool lit = false;    // takes on the ambient light
};

// Everything that one camera sees in a frame. World and interface are drawn from the same list. Matrices lead from the
// thing's own space into the world; positions may have any depth, the camera puts them on the screen.
class DrawList {
public:
    struct Point {  // of a polygon in a picture
        Vector2 position{0, 0};
        Vector2 picture{0, 0};  // in the whole picture, as fractions from the lower left
    };
    struct Vertex {
        Vector3 position{0, 0, 0};  // in the world
        Vector2 pixel{0, 0};        // in the texture, from its upper left
        Colour colour;
    };

    explicit DrawList(const Camera& camera);
    ~DrawList();

    const Camera& View() const { return camera; }

    // What is added from here on stands at this place.
    void Begin(const DrawPlace& place);
    // What is added until the group's end is sorted as one thing, at this place. Groups may lie within groups.
    void BeginGroup(const DrawPlace& place);
    void EndGroup();

    // Tints all that is lit, whether it was added before or after.
    void AddAmbient(Colour tint);
    Colour Ambient() const;

    // A sprite in its own size in the world, around its pivot.
    void AddSprite(const Sprite& sprite, const glm::mat4& world, Colour colour = {});
    // A picture, or a part of it, stretched over an area of the thing's own space. Without a sprite: plain colour.
    void AddPicture(const Sprite* sprite, const glm::mat4& world, Area area, Colour colour = {},
                    Area part = {{0, 0}, {1, 1}});
    // The same of a texture.
    void AddTexture(Texture& texture, const glm::mat4& world, Area area, Colour colour = {},
                    Area part = {{0, 0}, {1, 1}});
    // A picture with borders that keep their size; scale is the size of a reference pixel in the thing's own space.
    void AddBordered(const Sprite& sprite, const glm::mat4& world, Area area, Colour colour, float scale = 1);
    // A sprite in its own size, again and again from the lower left corner of an area until that is full.
    void AddTiled(const Sprite& sprite, const glm::mat4& world, Area area, Colour colour = {});
    // A convex piece of a picture, for fills.
    void AddPolygon(const Sprite* sprite, const glm::mat4& world, std::span<const Point> points, Colour colour = {});
    // The first letters of a text only, when so many are named.
    void AddText(const TextLayout& text, const glm::mat4& world, Colour colour = {}, int letters = -1,
                 bool ownColours = true);
    void AddTriangles(Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices);

    // Sorts and cuts all of it, and adds it to what is drawn within this part of the camera's target. Called by the
    // camera.
    void AddTo(Batches& batches, const SDL_Rect& part, const std::vector<Mask*>& masks);

private:
    struct Data;
    const Camera& camera;
    std::unique_ptr<Data> data;
};

}  // namespace Engine
