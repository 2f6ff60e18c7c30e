#pragma once

#include <vector>

#include "engine/ui/Graphic.h"

// Darkens the screen, but for what the frames beside it show, and keeps touches away from the dark.
class HighlightShade : public Engine::Graphic {
public:
    bool IsHit(Engine::Vector2 local) const override;

protected:
    void DrawInto(Engine::DrawList& list, const Engine::Area& area, Engine::Colour shown) override;

private:
    // Finds what is framed, in its own space.
    const std::vector<Engine::Area>& Holes() const;

    // Kept, since they are filled in every frame.
    mutable std::vector<Engine::Area> holes;
    std::vector<float> xs, ys;

    BOOST_DESCRIBE_CLASS(HighlightShade, (Engine::Graphic), (), (), ())
};
