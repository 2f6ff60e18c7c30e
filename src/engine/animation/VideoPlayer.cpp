/*
 * Plays a film by setting up a copy of its template far below the scene, letting that copy's
 * camera draw into a texture, and watching its clip player each frame until the clip ends.
 */
#include "engine/animation/VideoPlayer.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Texture.h"
#include "engine/objects/Scene.h"

namespace Engine {

REGISTER_CLASS(VideoPlayer)

void VideoPlayer::Play() {
    // Ends an earlier film first, so there is never more than one stage.
    Stop();
    running = true;
    if (!film) return;
    stage = Instantiate(film, {0, -2000, 0}, Quaternion(1, 0, 0, 0));
    if (!texture) texture = CreateAsset<RenderTexture>();
    FitTexture();
    if (Camera* camera = stage->GetInChildren<Camera>()) camera->SetTargetTexture(texture);
    if (ClipPlayer* player = stage->Get<ClipPlayer>()) player->Play();
}

void VideoPlayer::Stop() {
    running = false;
    Destroy(stage);
    stage = nullptr;
}

Texture* VideoPlayer::Texture() const {
    return texture;
}

void VideoPlayer::FitTexture() {
    const Vector2 pixels = size.x > 0 && size.y > 0 ? size : Screen::Size();
    texture->SetSize(int(pixels.x), int(pixels.y));
}

void VideoPlayer::OnUpdate() {
    if (stage) FitTexture();
    if (!running) return;
    const ClipPlayer* player = stage ? stage->Get<ClipPlayer>() : nullptr;
    if (player && player->IsPlaying()) return;
    // Before the event, so that a listener can call Play() at once and the new film keeps running.
    running = false;
    OnEnd(this);
}

}  // namespace Engine
