/*
 * Starts the video and keeps its image hidden until there is a picture to show. The object needs
 * both a VideoPlayer and a RawImage, as OnCreate uses them unchecked.
 */
#include "services/device/VideoComponentListener.h"

#include "engine/animation/VideoPlayer.h"
#include "engine/register/Register.h"
#include "engine/ui/RawImage.h"

REGISTER_CLASS(VideoComponentListener)

void VideoComponentListener::OnCreate() {
    videoPlayer = Get<Engine::VideoPlayer>();
    rawImage = Get<Engine::RawImage>();
    rawImage->SetKeepAspect(true);
    videoPlayer->OnEnd.Add(this, [this](Engine::VideoPlayer*) { OnVideoFinished(this); });
}

void VideoComponentListener::PlayVideo() {
    Engine::StartRoutine(this, Play());
}

Engine::Routine VideoComponentListener::Play() {
    rawImage->SetEnabled(false);
    videoPlayer->Play();
    while (!videoPlayer->IsPlaying()) co_await Engine::NextFrame();
    // The texture is taken only once the player is playing, and the image appears a frame later.
    rawImage->SetTexture(videoPlayer->Texture());
    co_await Engine::NextFrame();
    rawImage->SetEnabled(true);
}
