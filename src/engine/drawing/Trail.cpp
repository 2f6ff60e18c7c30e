#include "engine/drawing/Trail.h"

#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/register/Register.h"

// After everything that moves objects.
REGISTER_CLASS(Engine::Trail, .Order(10000))

namespace Engine {

void Trail::Clear() {
    points.clear();
}
void Trail::OnEnable() {
    Clear();
}

void Trail::SetColour(Engine::Colour value) {
    startColour = value;
    endColour = value.WithAlpha(endColour.a);
}

void Trail::OnLateUpdate() {
    const float now = Time::Now();
    while (!points.empty() && now - points.front().born > time) points.pop_front();
    if (!emitting) return;
    const Vector3 place = Host()->Position();
    if (points.empty() || Distance(points.back().position, place) >= spacing) points.push_back({place, now});
}

Bounds Trail::WorldBounds() const {
    Bounds bounds{Host()->Position(), Vector3(startWidth)};
    for (const Point& point : points) bounds.Include({point.position, Vector3(startWidth)});
    return bounds;
}

void Trail::Draw(DrawList& list) {
    static std::vector<Point> way;
    way.assign(points.begin(), points.end());
    if (emitting) way.push_back({Host()->Position(), Time::Now()});
    if (way.size() < 2) return;

    DrawPlace place = Place(list.View());
    place.glow = glow;
    place.distance += 0.001f;  // behind its own object
    list.Begin(place);
    // Across the band there are four points: without a picture its edges are soft.
    const Vector3 towards = list.View().Host()->Forward();
    const Engine::Sprite::Frame* frame = sprite && !sprite->Pieces().empty() ? &sprite->Pieces().front() : nullptr;
    static constexpr float sides[] = {-0.5f, -0.25f, 0.25f, 0.5f};
    static std::vector<DrawList::Vertex> vertices;
    static std::vector<int> indices;
    vertices.clear();
    indices.clear();
    for (std::size_t i = 0; i < way.size(); i++) {
        const Vector3 along = way[std::min(i + 1, way.size() - 1)].position - way[i > 0 ? i - 1 : 0].position;
        const Vector3 across = Normalised(glm::cross(along, towards));
        const float age = std::clamp((Time::Now() - way[i].born) / std::max(time, 0.001f), 0.0f, 1.0f);
        const float width = Lerp(startWidth, endWidth, age) * Host()->Scale().x;
        for (int side = 0; side < 4; side++) {
            DrawList::Vertex vertex;
            vertex.position = way[i].position + across * (sides[side] * width);
            vertex.colour = {Lerp(startColour.r, endColour.r, age), Lerp(startColour.g, endColour.g, age),
                             Lerp(startColour.b, endColour.b, age), Lerp(startColour.a, endColour.a, age)};
            if (frame) {
                vertex.pixel = frame->pixels.min + frame->pixels.size * Vector2(1 - age, 0.5f + sides[side]);
            } else if (side == 0 || side == 3) {
                vertex.colour.a = 0;
            }
            vertices.push_back(vertex);
        }
        if (i == 0) continue;
        for (int side = 0; side < 3; side++) {
            const int a = int(i) * 4 + side, b = a - 4;
            for (const int corner : {b, b + 1, a + 1, b, a + 1, a}) indices.push_back(corner);
        }
    }
    list.AddTriangles(frame ? frame->texture : nullptr, vertices, indices);
}

}  // namespace Engine
