#pragma once

#include <deque>

#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"

namespace Engine {

// A band that follows its moving object and fades behind it.
class Trail : public Renderer {
public:
    // Forgets the way so far, so that an object that was put elsewhere leaves no streak.
    void Clear();
    bool Emitting() const { return emitting; }
    void SetEmitting(bool value) { emitting = value; }
    Engine::Colour Colour() const { return startColour; }
    void SetColour(Engine::Colour value);  // the end keeps its alpha
    float Time() const { return time; }
    void SetTime(float value) { time = value; }

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    struct Point {
        Vector3 position;
        float born;
    };

    Ref<Engine::Sprite> sprite;  // stretched along the band; none: plain colour
    float time = 0.4f;           // a place on the way is seen for so many seconds
    float startWidth = 0.3f;     // at the object, in world units
    float endWidth = 0;
    Engine::Colour startColour{1, 1, 1, 1};
    Engine::Colour endColour{1, 1, 1, 0};
    float spacing = 0.05f;
    bool emitting = true;
    bool glow = false;
    std::deque<Point> points;  // the newest last

    BOOST_DESCRIBE_CLASS(Trail, (Renderer), (), (),
                         (sprite, time, startWidth, endWidth, startColour, endColour, spacing, emitting, glow))
};

}  // namespace Engine
