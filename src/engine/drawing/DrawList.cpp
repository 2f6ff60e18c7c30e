#include "engine/drawing/DrawList.h"

#include "engine/drawing/Batches.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Font.h"
#include "engine/drawing/Layers.h"
#include "engine/drawing/Mask.h"
#include "engine/drawing/Scissors.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Sprite.h"

namespace Engine {
namespace {

// One thing in one texture: a run of vertices and of the triangles between them.
struct Item {
    std::uint64_t front = 0;    // sorting layer and order
    std::int64_t distance = 0;  // rounded, so that equals are equal whatever way the camera is turned
    std::uint32_t firstVertex = 0, vertices = 0;
    std::uint32_t firstIndex = 0, indices = 0;
    Texture* texture = nullptr;
    int layer = 0;
    int sortingLayer = 0;
    int queue = 0;
    bool glow = false;
    bool lit = false;
};

struct Group {
    Item place;
    std::size_t firstItem;
};

// A rectangle of a texture on a plane in space. Points of it are given as fractions of its sides.
struct Patch {
    glm::vec4 origin, across, up;  // on the screen, still to be divided by w
    Vector2 pixelLow, pixelHigh;

    Patch(const glm::mat4& toScreen, Area area, Vector2 pixelLow, Vector2 pixelHigh)
        : origin(toScreen[0] * area.min.x + toScreen[1] * area.min.y + toScreen[3]),
          across(toScreen[0] * area.size.x),
          up(toScreen[1] * area.size.y),
          pixelLow(pixelLow),
          pixelHigh(pixelHigh) {}

    using Corners = std::array<glm::vec4, 4>;
    Corners CornersOf(Vector2 from, float side) const {
        const auto at = [&](float x, float y) { return origin + across * x + up * y; };
        const Vector2 to = from + side;
        return {at(from.x, from.y), at(to.x, from.y), at(to.x, to.y), at(from.x, to.y)};
    }
    Vector2 PixelAt(Vector2 point) const { return pixelLow + (pixelHigh - pixelLow) * point; }
};

// From a point of the whole picture to its piece's texture.
Vector2 PixelOf(const Sprite::Frame& frame, Vector2 point) {
    const Vector2 fromTop(point.x - frame.inside.min.x, frame.inside.Max().y - point.y);
    return frame.pixels.min + fromTop * (frame.pixels.size / frame.inside.size);
}

// What a piece shows of a picture's part that is stretched over an area. None when it lies beside that part.
std::optional<Patch> PatchOf(const Sprite::Frame& frame, const glm::mat4& toScreen, Area area, Area part) {
    const Vector2 low = glm::max(part.min, frame.inside.min), high = glm::min(part.Max(), frame.inside.Max());
    if (low.x >= high.x || low.y >= high.y) return {};
    const Vector2 scale = area.size / part.size;
    return Patch(toScreen, {area.min + (low - part.min) * scale, (high - low) * scale}, PixelOf(frame, low),
                 PixelOf(frame, high));
}

// By how many pixels a picture is off that is stretched between these corners without perspective.
float StretchError(const Patch::Corners& corners) {
    float error = 0;
    for (const auto& [from, to] : {std::pair(0, 1), {1, 2}, {2, 3}, {3, 0}, {0, 2}}) {
        const glm::vec4 &a = corners[from], &b = corners[to];
        const Vector2 drawn = (Vector2(a) / a.w + Vector2(b) / b.w) * 0.5f;
        error = std::max(error, glm::length(Vector2(a + b) / (a.w + b.w) - drawn));
    }
    return error;
}

constexpr float AllowedError = 0.7f;
constexpr int MostHalvings = 9;
constexpr float MostTiles = 512;  // in a row
constexpr Vector2 Quarters[] = {{0, 0}, {0.5f, 0}, {0, 0.5f}, {0.5f, 0.5f}};

// A mask as this camera sees it: its corners on the screen, in one turning direction.
struct Cut {
    std::array<Vector2, 4> corners;
    Vector2 low, high;
    std::int64_t distance;
    int layers = 0, sortingLayers = 0;

    bool Hides(const Item& item) const {
        return item.distance > distance && ((layers >> item.layer) & 1 || (sortingLayers >> item.sortingLayer) & 1);
    }
    bool Touches(std::span<const SDL_Vertex> shape) const {
        Vector2 least(INFINITY), most(-INFINITY);
        for (const SDL_Vertex& vertex : shape) {
            least = glm::min(least, Vector2(vertex.position.x, vertex.position.y));
            most = glm::max(most, Vector2(vertex.position.x, vertex.position.y));
        }
        return least.x < high.x && least.y < high.y && most.x > low.x && most.y > low.y;
    }
};

std::int64_t Rounded(float distance) {
    return std::llround(double(distance) * 4096);
}

SDL_Color ToBytes(Colour colour) {
    const auto byte = [](float value) { return Uint8(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    return {byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a)};
}

const SDL_BlendMode Premultiplied =
    SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                               SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);

}  // namespace

struct DrawList::Data {
    glm::mat4 screen;   // from the world to the target's pixels, from the upper left
    Vector2 low, high;  // the part of the target that is drawn on
    bool perspective = false;
    float nearest = 0;
    float focus = 0;  // in perspective: the pixels that a unit takes at a distance of one
    Item place;
    bool begun = false;
    Colour ambient;
    std::vector<Group> groups;  // that have not ended yet
    std::vector<std::pair<Texture*, Patch>> patches;

    std::vector<Item> items;
    std::vector<SDL_Vertex> vertices;  // with texture positions in pixels
    std::vector<int> indices;          // counted from the item's first vertex
    std::vector<std::uint32_t> order;
    std::vector<Cut> cuts;

    // What the items at hand are added to, and how.
    Batches* batches = nullptr;
    Vector2 pixelSize{0, 0};
    bool weakens = false;  // colours by their alpha

    Scissors scissors;

    // The item to add to: things of one place and one texture share one.
    Item& In(Texture* texture) {
        if (begun || items.empty() || items.back().texture != texture) {
            Item& item = items.emplace_back(place);
            item.firstVertex = std::uint32_t(vertices.size());
            item.firstIndex = std::uint32_t(indices.size());
            item.texture = texture;
            begun = false;
        }
        return items.back();
    }

    bool IsOutside(const Patch::Corners& corners) const {
        const auto all = [&](auto beyond) { return std::ranges::all_of(corners, beyond); };
        return all([&](const glm::vec4& at) { return at.x <= low.x * at.w; }) ||
               all([&](const glm::vec4& at) { return at.x >= high.x * at.w; }) ||
               all([&](const glm::vec4& at) { return at.y <= low.y * at.w; }) ||
               all([&](const glm::vec4& at) { return at.y >= high.y * at.w; }) ||
               (perspective && all([&](const glm::vec4& at) { return at.w <= nearest; }));
    }
    bool IsTooNear(const Patch::Corners& corners) const {
        return perspective && std::ranges::any_of(corners, [&](const glm::vec4& at) { return at.w <= nearest; });
    }

    void AddQuad(Texture* texture, const Patch::Corners& points, Vector2 pixelLow, Vector2 pixelHigh,
                 SDL_Color colour) {
        std::array<Vector2, 4> corners;
        for (int i = 0; i < 4; i++) corners[i] = Vector2(points[i]) / points[i].w;
        Item& item = In(texture);
        const int first = int(item.vertices);
        vertices.push_back({{corners[0].x, corners[0].y}, colour, {pixelLow.x, pixelLow.y}});
        vertices.push_back({{corners[1].x, corners[1].y}, colour, {pixelHigh.x, pixelLow.y}});
        vertices.push_back({{corners[2].x, corners[2].y}, colour, {pixelHigh.x, pixelHigh.y}});
        vertices.push_back({{corners[3].x, corners[3].y}, colour, {pixelLow.x, pixelHigh.y}});
        for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
        item.vertices += 4;
        item.indices += 6;
    }

    // Textures are stretched without perspective, so a plane that runs into the distance is drawn in pieces. This is
    // how often its sides must be halved until no piece in view is off by a pixel.
    int HalvingsFor(const Patch& patch, Vector2 from = {0, 0}, float side = 1, int done = 0) const {
        if (!perspective) return 0;
        const Patch::Corners corners = patch.CornersOf(from, side);
        if (IsOutside(corners)) return 0;
        if (done == MostHalvings || (!IsTooNear(corners) && StretchError(corners) <= AllowedError)) return done;
        int most = 0;
        for (const Vector2 quarter : Quarters) {
            most = std::max(most, HalvingsFor(patch, from + quarter * side, side / 2, done + 1));
        }
        return most;
    }

    // All pieces are of one size: between large and small ones the ground would show cracks.
    void AddPieces(Texture* texture, const Patch& patch, SDL_Color colour, int halvings, Vector2 from = {0, 0},
                   float side = 1) {
        const Patch::Corners corners = patch.CornersOf(from, side);
        if (IsOutside(corners)) return;
        if (halvings > 0) {
            for (const Vector2 quarter : Quarters) {
                AddPieces(texture, patch, colour, halvings - 1, from + quarter * side, side / 2);
            }
        } else if (!IsTooNear(corners)) {
            AddQuad(texture, corners, patch.PixelAt(from), patch.PixelAt(from + side), colour);
        }
    }

    void AddPatch(Texture* texture, const Patch& patch, Colour colour) {
        AddPieces(texture, patch, ToBytes(colour), HalvingsFor(patch));
    }

    // What is out of view is wanted too, so that it is there when the camera comes to it.
    std::span<const Sprite::Frame> PiecesOf(const Sprite& sprite, const glm::mat4& toScreen) const {
        const auto found =
            perspective ? sprite.PiecesAt(focus / toScreen[3].w / Sprite::PixelsPerUnit) : sprite.Pieces();
        for (const Sprite::Frame& piece : found) piece.texture->Want();
        return found;
    }

    // Patches that lie side by side are gathered, and then all halved alike.
    void Gather(std::span<const Sprite::Frame> frames, const glm::mat4& toScreen, Area area, Area part) {
        for (const Sprite::Frame& frame : frames) {
            const std::optional<Patch> patch = PatchOf(frame, toScreen, area, part);
            if (patch && !IsOutside(patch->CornersOf({0, 0}, 1))) patches.emplace_back(frame.texture, *patch);
        }
    }
    void AddGathered(Colour colour) {
        int halvings = 0;
        for (const auto& [texture, patch] : patches) halvings = std::max(halvings, HalvingsFor(patch));
        for (const auto& [texture, patch] : patches) AddPieces(texture, patch, ToBytes(colour), halvings);
        patches.clear();
    }

    void AddPolygon(const Sprite::Frame& frame, const glm::mat4& toScreen, std::span<const Point> points,
                    SDL_Color colour) {
        // Cut in the picture's own space, where the edges of its pieces are straight.
        scissors.ClearTable();
        Scissors::Polygon& whole = scissors.AddShape();
        for (const Point& point : points) {
            whole.push_back({{point.picture.x, point.picture.y}, colour, {point.position.x, point.position.y}});
        }
        const Vector2 from = frame.inside.min, to = frame.inside.Max();
        if (frame.texture) scissors.KeepInside(std::array{from, Vector2(to.x, from.y), to, Vector2(from.x, to.y)});
        for (const Scissors::Polygon& polygon : scissors.Shapes()) {
            Item& item = In(frame.texture);
            const int first = int(item.vertices);
            for (const SDL_Vertex& vertex : polygon) {
                const glm::vec4 at = toScreen * glm::vec4(vertex.tex_coord.x, vertex.tex_coord.y, 0, 1);
                const Vector2 pixel = PixelOf(frame, {vertex.position.x, vertex.position.y});
                vertices.push_back({{at.x / at.w, at.y / at.w}, colour, {pixel.x, pixel.y}});
            }
            for (int i = 2; i < int(polygon.size()); i++) {
                for (const int corner : {0, i - 1, i}) indices.push_back(first + corner);
            }
            item.vertices += std::uint32_t(polygon.size());
            item.indices += std::uint32_t(polygon.size() - 2) * 3;
        }
    }

    void Light(const Item& item) {
        for (SDL_Vertex& vertex : std::span(vertices).subspan(item.firstVertex, item.vertices)) {
            SDL_Color& colour = vertex.color;
            colour =
                ToBytes(Colour{colour.r / 255.0f, colour.g / 255.0f, colour.b / 255.0f, colour.a / 255.0f} * ambient);
        }
    }

    void AddCut(const Mask& mask, const Camera& camera) {
        if (!camera.Sees(mask.Host()->Layer())) return;
        Cut cut;
        const Vector2 half = mask.Size() * 0.5f;
        const glm::mat4 toScreen = screen * mask.Host()->WorldMatrix();
        for (int i = 0; i < 4; i++) {
            const Vector2 at(i == 1 || i == 2 ? half.x : -half.x, i >= 2 ? half.y : -half.y);
            const glm::vec4 point = toScreen * glm::vec4(at, 0, 1);
            if (perspective && point.w <= nearest) return;
            cut.corners[i] = Vector2(point) / point.w;
        }
        const Vector2 a = cut.corners[1] - cut.corners[0], b = cut.corners[2] - cut.corners[1];
        if (a.x * b.y - a.y * b.x < 0) std::swap(cut.corners[1], cut.corners[3]);
        cut.low = cut.high = cut.corners[0];
        for (const Vector2 corner : cut.corners) {
            cut.low = glm::min(cut.low, corner);
            cut.high = glm::max(cut.high, corner);
        }
        cut.distance = Rounded(camera.DistanceTo(mask.Host()->Position()));
        for (const std::string& name : mask.Layers()) {
            if (const int layer = LayerIndex(name); layer >= 0) cut.layers |= 1 << layer;
            if (const int layer = SortingLayerIndex(name); layer >= 0) cut.sortingLayers |= 1 << layer;
        }
        cuts.push_back(cut);
    }

    void BeginBatch(const Item& item, SDL_Texture* pixels, const SDL_Rect& part) {
        const Texture* texture = item.texture;
        if (texture && texture->Width() > 0) pixelSize = 1.0f / Vector2(texture->Width(), texture->Height());
        weakens = texture && texture->IsPremultiplied() && !item.glow;
        batches->Begin(pixels, item.glow ? SDL_BLENDMODE_ADD : weakens ? Premultiplied : SDL_BLENDMODE_BLEND, part);
    }

    int AddVertex(SDL_Vertex vertex) {
        vertex.tex_coord.x *= pixelSize.x;
        vertex.tex_coord.y *= pixelSize.y;
        if (weakens) {
            for (Uint8* part : {&vertex.color.r, &vertex.color.g, &vertex.color.b}) {
                *part = Uint8(*part * vertex.color.a / 255);
            }
        }
        return batches->AddVertex(vertex);
    }

    void AddToBatch(const Item& item) {
        const std::span<const SDL_Vertex> shape(vertices.data() + item.firstVertex, item.vertices);
        const auto isCutBy = [&](const Cut& cut) { return cut.Hides(item) && cut.Touches(shape); };
        if (shape.empty()) return;
        if (std::none_of(cuts.begin(), cuts.end(), isCutBy)) {
            const int first = AddVertex(shape[0]);
            for (const SDL_Vertex& vertex : shape.subspan(1)) AddVertex(vertex);
            for (std::uint32_t i = 0; i < item.indices; i++) batches->AddCorner(first + indices[item.firstIndex + i]);
            return;
        }
        scissors.ClearTable();
        for (std::uint32_t i = 0; i + 2 < item.indices; i += 3) {
            Scissors::Polygon& triangle = scissors.AddShape();
            for (int corner = 0; corner < 3; corner++) {
                triangle.push_back(vertices[item.firstVertex + indices[item.firstIndex + i + corner]]);
            }
        }
        for (const Cut& cut : cuts) {
            if (isCutBy(cut)) scissors.KeepOutside(cut.corners);
        }
        for (const Scissors::Polygon& piece : scissors.Shapes()) {
            const int start = AddVertex(piece[0]);
            for (std::size_t i = 1; i < piece.size(); i++) AddVertex(piece[i]);
            for (int i = 2; i < int(piece.size()); i++) {
                for (const int corner : {0, i - 1, i}) batches->AddCorner(start + corner);
            }
        }
    }
};

namespace {

// Lists are made anew for each camera and frame; their memory is used again.
template <class T>
std::vector<std::unique_ptr<T>>& Spare() {
    static auto& spare = *new std::vector<std::unique_ptr<T>>;
    return spare;
}

}  // namespace

DrawList::DrawList(const Camera& camera) : camera(camera) {
    auto& spare = Spare<Data>();
    if (spare.empty()) {
        data = std::make_unique<Data>();
    } else {
        data = std::move(spare.back());
        spare.pop_back();
    }
    const RenderTexture* target = camera.TargetTexture();
    const float height = float(target ? target->Height() : Screen::Height());
    // The target counts from its upper left: y becomes height * w - y.
    glm::mat4 flip(1);
    flip[1][1] = -1;
    flip[3][1] = height;
    data->screen = flip * camera.ScreenMatrix();
    const Area area = camera.PixelRectangle();
    data->low = {area.min.x, height - area.Max().y};
    data->high = {area.Max().x, height - area.min.y};
    data->perspective = !camera.IsOrthographic();
    data->focus = area.size.y / 2 / std::tan(glm::radians(camera.FieldOfView()) / 2);
    data->nearest = camera.NearPlane();
}

DrawList::~DrawList() {
    data->items.clear();
    data->vertices.clear();
    data->indices.clear();
    data->cuts.clear();
    data->ambient = {};
    Spare<Data>().push_back(std::move(data));
}

void DrawList::Begin(const DrawPlace& place) {
    Item& item = data->place;
    item.front = std::uint64_t(place.sortingLayer & 0xff) << 48 |
                 std::uint64_t(std::clamp(place.order + 0x800000, 0, 0xffffff)) << 16;
    item.queue = place.queue;
    item.distance = Rounded(place.distance);
    item.layer = place.layer & 31;
    item.sortingLayer = place.sortingLayer & 31;
    item.glow = place.glow;
    item.lit = place.lit && !place.glow;
    data->begun = true;
}

void DrawList::BeginGroup(const DrawPlace& place) {
    Begin(place);
    data->groups.push_back({data->place, data->items.size()});
}

// Its items are put in their order and all given the group's place; as equals they then stay together.
void DrawList::EndGroup() {
    const Group group = data->groups.back();
    data->groups.pop_back();
    const std::span<Item> items = std::span(data->items).subspan(group.firstItem);
    // By insertion, which keeps equals in their order without memory of its own.
    for (auto item = items.begin(); item != items.end(); ++item) {
        std::rotate(std::ranges::upper_bound(items.begin(), item, item->front, {}, &Item::front), item, item + 1);
    }
    const int usual = SortingLayerIndex("Default");
    for (Item& item : items) {
        if (item.sortingLayer != usual && item.sortingLayer != group.place.sortingLayer) continue;
        item.front = group.place.front;
        item.distance = group.place.distance;
        item.queue = group.place.queue;
        item.sortingLayer = group.place.sortingLayer;
    }
    data->begun = true;
}

void DrawList::AddAmbient(Colour tint) {
    data->ambient = data->ambient * tint;
}

Colour DrawList::Ambient() const {
    return data->ambient;
}

void DrawList::AddSprite(const Sprite& sprite, const glm::mat4& world, Colour colour) {
    const Vector2 size = sprite.WorldSize();
    AddPicture(&sprite, world, {-sprite.Pivot() * size, size}, colour);
}

void DrawList::AddPicture(const Sprite* sprite, const glm::mat4& world, Area area, Colour colour, Area part) {
    if (colour.a <= 0) return;
    const glm::mat4 toScreen = data->screen * world;
    if (!sprite) return data->AddPatch(nullptr, {toScreen, area, {0, 0}, {0, 0}}, colour);
    data->Gather(data->PiecesOf(*sprite, toScreen), toScreen, area, part);
    data->AddGathered(colour);
}

void DrawList::AddTexture(Texture& texture, const glm::mat4& world, Area area, Colour colour, Area part) {
    const Sprite::Frame whole{&texture, {{0, 0}, {texture.Width(), texture.Height()}}, {{0, 0}, {1, 1}}};
    data->Gather({&whole, 1}, data->screen * world, area, part);
    data->AddGathered(colour);
}

void DrawList::AddTiled(const Sprite& sprite, const glm::mat4& world, Area area, Colour colour) {
    const Vector2 tile = sprite.WorldSize();
    if (colour.a <= 0 || tile.x <= 0 || tile.y <= 0) return;
    const glm::mat4 toScreen = data->screen * world;
    const auto pieces = data->PiecesOf(sprite, toScreen);
    const Vector2 count = glm::min(area.size / tile, MostTiles);
    for (Vector2 at(0, 0); at.y < count.y; at.y++) {
        for (at.x = 0; at.x < count.x; at.x++) {
            const Vector2 share = glm::min(count - at, 1.0f);
            data->Gather(pieces, toScreen, {area.min + at * tile, share * tile}, {{0, 0}, share});
        }
    }
    data->AddGathered(colour);
}

void DrawList::AddBordered(const Sprite& sprite, const glm::mat4& world, Area area, Colour colour, float scale) {
    const Sprite::Edges& border = sprite.Border();
    // In an area smaller than its borders they shrink together.
    const float across = (border.left + border.right) * scale, up = (border.bottom + border.top) * scale;
    const float fit = std::min({1.0f, across > 0 ? area.size.x / across : 1, up > 0 ? area.size.y / up : 1});
    const Vector2 size = sprite.Size();
    const float x[] = {0, border.left * scale * fit, area.size.x - border.right * scale * fit, area.size.x};
    const float y[] = {0, border.bottom * scale * fit, area.size.y - border.top * scale * fit, area.size.y};
    const float u[] = {0, border.left / size.x, 1 - border.right / size.x, 1};
    const float v[] = {0, border.bottom / size.y, 1 - border.top / size.y, 1};
    for (int row = 0; row < 3; row++) {
        for (int column = 0; column < 3; column++) {
            const Vector2 extent(x[column + 1] - x[column], y[row + 1] - y[row]);
            const Vector2 piece(u[column + 1] - u[column], v[row + 1] - v[row]);
            if (extent.x <= 0 || extent.y <= 0 || piece.x <= 0 || piece.y <= 0) continue;
            AddPicture(&sprite, world, {area.min + Vector2(x[column], y[row]), extent}, colour,
                       {{u[column], v[row]}, piece});
        }
    }
}

void DrawList::AddPolygon(const Sprite* sprite, const glm::mat4& world, std::span<const Point> points, Colour colour) {
    if (points.size() < 3 || colour.a <= 0) return;
    const glm::mat4 toScreen = data->screen * world;
    if (!sprite) return data->AddPolygon({nullptr, {}, {{0, 0}, {1, 1}}}, toScreen, points, ToBytes(colour));
    for (const Sprite::Frame& piece : data->PiecesOf(*sprite, toScreen)) {
        data->AddPolygon(piece, toScreen, points, ToBytes(colour));
    }
}

void DrawList::AddText(const TextLayout& text, const glm::mat4& world, Colour colour, int letters, bool ownColours) {
    const Font* font = text.Style().font;
    if (!font || colour.a <= 0) return;
    const glm::mat4 toScreen = data->screen * world;
    const float size = text.Style().size;
    const float pixels = glm::length(Vector2(toScreen[1])) * size / std::max(std::abs(toScreen[3].w), 1e-4f);
    const int count = int(text.Letters().size());
    for (int i = 0; i < (letters < 0 ? count : std::min(letters, count)); i++) {
        const TextLayout::Letter& letter = text.Letters()[i];
        const Font::Glyph* glyph = font->GlyphOf(letter.letter, pixels);
        if (!glyph) continue;
        const Colour shade = letter.colour >= 0 && ownColours
                                 ? text.Colours()[letter.colour].WithAlpha(text.Colours()[letter.colour].a * colour.a)
                                 : colour;
        const Area area{letter.pen + glyph->place.min * size, glyph->place.size * size};
        const Area& from = glyph->pixels;
        data->AddPatch(glyph->texture, {toScreen, area, {from.min.x, from.Max().y}, {from.Max().x, from.min.y}}, shade);
    }
}

void DrawList::AddTriangles(Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices) {
    if (indices.empty()) return;
    for (const Vertex& vertex : vertices) {
        if (data->perspective && (data->screen * glm::vec4(vertex.position, 1)).w <= data->nearest) return;
    }
    Item& item = data->In(texture);
    const int first = int(item.vertices);
    for (const Vertex& vertex : vertices) {
        const glm::vec4 at = data->screen * glm::vec4(vertex.position, 1);
        data->vertices.push_back(
            {{at.x / at.w, at.y / at.w}, ToBytes(vertex.colour), {vertex.pixel.x, vertex.pixel.y}});
    }
    for (const int index : indices) data->indices.push_back(first + index);
    item.vertices += std::uint32_t(vertices.size());
    item.indices += std::uint32_t(indices.size());
}

void DrawList::AddTo(Batches& batches, const SDL_Rect& part, const std::vector<Mask*>& masks) {
    for (const Mask* mask : masks) data->AddCut(*mask, camera);

    auto& order = data->order;
    order.resize(data->items.size());
    for (std::uint32_t i = 0; i < order.size(); i++) order[i] = i;
    std::sort(order.begin(), order.end(), [&](std::uint32_t a, std::uint32_t b) {
        const Item &left = data->items[a], &right = data->items[b];
        if (left.front != right.front) return left.front < right.front;
        if (left.distance != right.distance) return left.distance > right.distance;
        if (left.queue != right.queue) return left.queue < right.queue;
        return a < b;
    });

    data->batches = &batches;
    const Item* last = nullptr;
    SDL_Texture* pixels = nullptr;
    for (const std::uint32_t index : order) {
        const Item& item = data->items[index];
        if (!last || item.texture != last->texture || item.glow != last->glow) {
            pixels = item.texture ? item.texture->Ready() : nullptr;
            data->BeginBatch(item, pixels, part);
        }
        last = &item;
        if (item.lit && data->ambient != Colour()) data->Light(item);
        if (!item.texture || pixels) data->AddToBatch(item);
    }
}

}  // namespace Engine
