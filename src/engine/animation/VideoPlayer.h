#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/register/Register.h"

namespace Engine {

class RenderTexture;
class Texture;

// Plays a film: a template with a camera and a clip player on its root, which is drawn into a texture while its clip
// plays. The last picture stays. Without a film the end is told in the next frame, so that whoever starts it can still
// subscribe.
class VideoPlayer : public Component {
public:
    Event<VideoPlayer*> OnEnd;

    void Play();
    void Stop();
    bool IsPlaying() const { return running && stage; }
    // The picture that is shown now.
    Engine::Texture* Texture() const;

    void OnUpdate() override;
    void OnDestroy() override { Stop(); }

private:
    void FitTexture();

    Ref<SceneObject> film;
    Vector2 size{720, 405};  // in pixels; without any, it follows the window
    Ref<SceneObject> stage;  // where the film is played, far from everything else
    Ref<RenderTexture> texture;
    bool running = false;

    BOOST_DESCRIBE_CLASS(VideoPlayer, (Component), (), (), (film, size))
};

}  // namespace Engine
