#pragma once

#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"

namespace Engine {

// A cloud of small pictures: sparks, dust, water, leaves. Ranges are pairs of the smallest and the largest value. The
// chance in it is for the eye only and never changes the game. The pictures face the camera.
class Particles : public Renderer {
public:
    void Play();
    void Stop();   // no new ones; those in the air live on
    void Clear();  // takes away what is in the air too
    // So many at once, at the place where the object is now.
    void Emit(int count);
    bool IsPlaying() const { return playing; }
    bool IsOver() const { return !playing && alive.empty(); }  // none in the air, and none to come
    int Count() const { return int(alive.size()); }

    bool Loop() const { return loop; }
    void SetLoop(bool value) { loop = value; }
    Vector2 StartSpeed() const { return startSpeed; }
    void SetStartSpeed(float value) { startSpeed = {value, value}; }
    int Maximum() const { return maximum; }
    void SetMaximum(int value) { maximum = value; }
    float Rate() const { return rate; }
    void SetRate(float value) { rate = value; }
    Vector2 Gravity() const { return gravity; }
    void SetGravity(Vector2 range);  // also of those in the air
    // A factor on every speed, also of those in the air.
    float SpeedModifier() const { return speedModifier; }
    void SetSpeedModifier(float value) { speedModifier = value; }
    Vector2 StartSize() const { return startSize; }
    void SetStartSize(float value) { startSize = {value, value}; }
    Vector2 Life() const { return life; }
    void SetLife(float seconds) { life = {seconds, seconds}; }
    float Stretch() const { return stretch; }
    void SetStretch(float value) { stretch = value; }
    Engine::Colour Colour() const { return startColour; }
    void SetColour(Engine::Colour value) { startColour = value; }

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    struct Particle {
        Vector3 position;
        Vector3 velocity;
        float age, life;
        float size;
        float angle, spin;
        float gravity;
        Engine::Colour colour;
        int picture;
    };
    void Spawn();

    std::vector<Ref<Engine::Sprite>> sprites;  // each particle is one of them
    bool playOnActivation = true;
    bool loop = false;
    bool inWorld = true;  // those in the air stay behind when the object moves
    float duration = 1;   // of one round, in seconds
    float rate = 0;       // new ones a second
    int burst = 0;        // new ones at once at the start of a round
    int maximum = 200;
    Vector2 life{0.5f, 1};          // in seconds
    Vector2 startSpeed{1, 2};       // in world units a second
    Vector2 startSize{0.2f, 0.3f};  // of the longer side, in world units
    Vector2 startAngle{0, 0};       // in degrees
    Vector2 spin{0, 0};             // in degrees a second
    Vector2 gravity{0, 0};          // downwards, in units of 9.81
    float direction = 90;           // in degrees, 0 to the right, 90 up
    float spread = 360;             // the angle of the fan around it
    Vector2 area{0, 0};             // they begin in a rectangle of this size
    float endSpeed = 1;             // at the end of a life, as a factor
    float endSize = 1;
    float stretch = 0;  // longer along their way, by so many seconds of it
    float speedModifier = 1;
    Engine::Colour startColour;
    std::vector<Engine::Colour> colours;   // each begins as one of them, on top of the start colour
    Engine::Colour endColour{1, 1, 1, 0};  // a factor on top of the first
    bool glow = false;

    std::vector<Particle> alive;
    bool playing = false;
    bool burstWaits = false;
    float clock = 0;
    float due = 0;

    BOOST_DESCRIBE_CLASS(Particles, (Renderer), (), (),
                         (sprites, playOnActivation, loop, inWorld, duration, rate, burst, maximum, life, startSpeed,
                          startSize, startAngle, spin, gravity, direction, spread, area, endSpeed, endSize, stretch,
                          speedModifier, startColour, colours, endColour, glow))
};

}  // namespace Engine
