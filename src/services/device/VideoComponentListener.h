#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/objects/Routine.h"

namespace Engine {
class RawImage;
class VideoPlayer;
}  // namespace Engine

// Plays the film of its object's player into the image beside it.
class VideoComponentListener : public Engine::Component {
public:
    Engine::Event<VideoComponentListener*> OnVideoFinished;

    void PlayVideo();

    void OnCreate() override;

private:
    Engine::Routine Play();

    Engine::Ref<Engine::VideoPlayer> videoPlayer;
    Engine::Ref<Engine::RawImage> rawImage;

    BOOST_DESCRIBE_CLASS(VideoComponentListener, (Engine::Component), (), (), ())
};
