#pragma once

#include "elements/BoardElementComponent.h"

namespace Gemvale::Core::BoardComponent {

// The points that an element gives when it is destroyed.
class Score : public BoardElementComponent {
public:
    static inline Engine::Event<BoardElementComponent*, float> OnScoreAdded;

    float score = 0;

    virtual void AddScore();

private:
    BOOST_DESCRIBE_CLASS(Score, (BoardElementComponent), (score), (), ())
};

}  // namespace Gemvale::Core::BoardComponent
