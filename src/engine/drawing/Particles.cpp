/*
 * Emits, moves and draws small pictures that live for a short time. Play, OnEnable and
 * OnLateUpdate call Emit, which spawns particles with values picked at random from the set ranges;
 * OnLateUpdate ages and moves them, and Draw works out their present size and colour from their
 * age. Depending on inWorld, particles are kept in world space or in their object's space, and
 * spawning, bounds and drawing must all agree on that.
 */
#include "engine/drawing/Particles.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"

// After everything that moves objects, so that new ones begin where their object is seen.
REGISTER_CLASS(Engine::Particles, .Order(10000))

namespace Engine {
namespace {

float Within(Vector2 range) {
    return Random::Cosmetic().Float(range.x, range.y);
}

// A soft round dot, for particles without a picture.
const Sprite& Dot() {
    static Ref<Sprite> dot;
    if (!dot) {
        constexpr int size = 64;
        std::vector<std::uint8_t> rgba(size * size * 4, 255);
        for (int i = 0; i < size * size; i++) {
            // Pixel centres mapped to -1 to 1 across the dot: the first column lies at 0.5 / 32 -
            // 1, about -0.98.
            const Vector2 offset = (Vector2(i % size, i / size) + 0.5f) / (size / 2.0f) - 1.0f;
            const float near = std::clamp(1 - glm::length(offset), 0.0f, 1.0f);
            // A smooth step from the rim to the middle: halfway, near is 0.5 and the alpha is
            // about half.
            rgba[i * 4 + 3] = std::uint8_t(255 * near * near * (3 - 2 * near));
        }
        static auto& texture = *new Texture;
        texture.SetPixels(size, size, std::move(rgba));
        dot = Sprite::Make(&texture);
    }
    return *dot;
}

}  // namespace

void Particles::Play() {
    playing = true;
    clock = 0;
    due = 0;
    // The burst comes at once here, so one still waiting from OnEnable must not follow it.
    burstWaits = false;
    Emit(burst);
}

void Particles::Stop() {
    // Living particles go on to their end; Clear removes them as well.
    playing = false;
}

void Particles::Clear() {
    playing = false;
    alive.clear();
}

void Particles::SetGravity(Vector2 range) {
    gravity = range;
    // Living particles draw a new value too, so the change shows at once.
    for (Particle& particle : alive) particle.gravity = Within(gravity);
}

// Whoever made a copy puts it in its place before the frame ends: its first burst waits for that.
void Particles::OnEnable() {
    if (!playOnActivation) return;
    playing = true;
    clock = 0;
    due = 0;
    burstWaits = true;
}

void Particles::OnDisable() {
    Clear();
}

void Particles::Emit(int count) {
    // At the maximum, further particles are dropped and not made up for later.
    for (int i = 0; i < count && int(alive.size()) < maximum; i++) Spawn();
}

void Particles::Spawn() {
    Particle particle;
    // The spread lies half to each side: direction 90 with spread 30 gives 75 to 105 degrees.
    const float angle = glm::radians(direction + Within({-spread / 2, spread / 2}));
    particle.position = {Within({-area.x / 2, area.x / 2}), Within({-area.y / 2, area.y / 2}), 0};
    particle.velocity = Vector3(std::cos(angle), std::sin(angle), 0) * Within(startSpeed);
    particle.size = Within(startSize);
    // Converted once at birth, so the particles stay behind when their object moves on. Otherwise
    // they keep its space and follow it.
    if (inWorld) {
        particle.position = Host()->PointToWorld(particle.position);
        particle.velocity = Host()->VectorToWorld(particle.velocity);
        particle.size *= Host()->Scale().x;
    }
    particle.age = 0;
    // The lower bound keeps the divisions by life from dividing by zero.
    particle.life = std::max(0.01f, Within(life));
    particle.angle = Within(startAngle);
    particle.spin = Within(spin);
    particle.gravity = Within(gravity);
    particle.colour = startColour;
    if (!colours.empty()) particle.colour = particle.colour * colours[Random::Cosmetic().Int(0, int(colours.size()))];
    // -1 stands for the soft dot in Draw.
    particle.picture = sprites.empty() ? -1 : Random::Cosmetic().Int(0, int(sprites.size()));
    alive.push_back(particle);
}

void Particles::OnLateUpdate() {
    const float delta = Time::Delta();
    for (Particle& particle : alive) {
        particle.age += delta;
        particle.velocity.y -= 9.81f * particle.gravity * delta;
        // Only the step is scaled, not the stored velocity, so slowing down doesn't build up from
        // frame to frame.
        const float speed = speedModifier * Lerp(1.0f, endSpeed, std::min(1.0f, particle.age / particle.life));
        particle.position += particle.velocity * (speed * delta);
        particle.angle += particle.spin * delta;
    }
    // The dead go before new ones are emitted, which frees their places under the maximum. New
    // ones aren't moved in the frame of their birth.
    std::erase_if(alive, [](const Particle& particle) { return particle.age >= particle.life; });
    if (!playing) return;
    if (std::exchange(burstWaits, false)) Emit(burst);
    clock += delta;
    // Fractions carry over, so slow rates work at any frame rate: 20 a second at 0.016 s adds 0.32
    // a frame, which gives one particle in the fourth frame and leaves 0.28.
    due += rate * delta;
    const int count = int(due);
    due -= float(count);
    Emit(count);
    if (clock < duration) return;
    clock = 0;
    if (loop) {
        Emit(burst);
    } else {
        playing = false;
    }
}

Bounds Particles::WorldBounds() const {
    // Starts with the area around the object, so there are bounds even without particles.
    Bounds bounds{Host()->Position(), Vector3(area, 0)};
    for (const Particle& particle : alive) {
        const Vector3 place = inWorld ? particle.position : Host()->PointToWorld(particle.position);
        bounds.Include({place, Vector3(particle.size, particle.size, 0)});
    }
    return bounds;
}

void Particles::Draw(DrawList& list) {
    if (alive.empty()) return;
    DrawPlace place = Place(list.View());
    place.glow = glow;
    list.Begin(place);
    const glm::mat4 base = inWorld ? glm::mat4(1) : Host()->WorldMatrix();
    // Where their space faces the camera already, they turn and stretch with it.
    const SceneObject& eye = *list.View().Host();
    glm::mat4 facing = base;
    // The two directions count as parallel within about 0.8 degrees, from the front or from
    // behind. Beyond that, the pictures take the camera's rotation and keep only the scale of
    // their space.
    if (std::abs(glm::dot(inWorld ? Vector3(0, 0, 1) : Host()->Forward(), eye.Forward())) < 0.9999f) {
        facing = glm::scale(glm::mat4_cast(eye.Rotation()), Vector3(glm::length(base[0])));
    }
    // Brings a velocity from the particles' space into that of the pictures, where x and y are its
    // visible way.
    const glm::mat3 toFacing = stretch > 0 ? glm::inverse(glm::mat3(facing)) * glm::mat3(base) : glm::mat3(1);
    for (const Particle& particle : alive) {
        const Engine::Sprite* picture =
            particle.picture >= 0 ? static_cast<Engine::Sprite*>(sprites[particle.picture]) : &Dot();
        if (!picture) continue;
        const float age = std::min(1.0f, particle.age / particle.life);
        // Fades from white, which leaves the particle's own colour as it is, to the end colour.
        const Engine::Colour fade{Lerp(1.0f, endColour.r, age), Lerp(1.0f, endColour.g, age),
                                  Lerp(1.0f, endColour.b, age), Lerp(1.0f, endColour.a, age)};
        // The longer side gets the particle's size: a picture of 64 by 32 at size 2 becomes 2 by
        // 1.
        Vector2 size = picture->Size() / std::max(picture->Size().x, picture->Size().y) *
                       (particle.size * Lerp(1.0f, endSize, age));
        float angle = glm::radians(particle.angle);
        if (stretch > 0) {  // lies along its way
            const Vector2 way(toFacing * particle.velocity);
            angle = std::atan2(way.y, way.x);
            size.x += glm::length(way) * speedModifier * stretch;
        }
        // Only the position changes from one particle to the next. It goes through base, since
        // facing may have a different rotation.
        facing[3] = base * glm::vec4(particle.position, 1);
        const glm::mat4 world = glm::rotate(facing, angle, Vector3(0, 0, 1));
        list.AddPicture(picture, world, {size * -0.5f, size}, particle.colour * fade);
    }
}

}  // namespace Engine
