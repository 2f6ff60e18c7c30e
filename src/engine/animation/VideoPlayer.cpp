#include "engine/animation/VideoPlayer.h"

#include "engine/Register.h"

namespace Engine {

REGISTER_CLASS(VideoPlayer)

void VideoPlayer::OnUpdate() {
    if (std::exchange(ending, false)) OnEnd(this);
}

}  // namespace Engine
