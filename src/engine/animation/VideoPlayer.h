#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

namespace Engine {

class Texture;

// Where a film would be shown. The game comes without films, and without one the end is told in the next frame, so
// that whoever starts it can still subscribe.
class VideoPlayer : public Component {
public:
    Event<VideoPlayer*> OnEnd;

    void Play() { ending = true; }
    void Stop() { ending = false; }
    bool IsPlaying() const { return false; }
    // The picture that is shown now.
    Engine::Texture* Texture() const { return nullptr; }

    void OnUpdate() override;

private:
    bool ending = false;

    BOOST_DESCRIBE_CLASS(VideoPlayer, (Component), (), (), ())
};

}  // namespace Engine
