#include "characters/animation/AnimationPlayer.h"

#include <cmath>

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateMachine.h"
#include "engine/system/Log.h"
#include "services/AnimationEvents.h"

REGISTER_CLASS(AnimationPlayer)
REGISTER_CLASS(AnimationPlayer::PlayRequest, .As("AnimationPlayer+PlayRequest"))
REGISTER_ENUM(AnimationPlayer::PlayRequest::InterruptMode, .As("AnimationPlayer+PlayRequest+InterruptMode"))

namespace {

using Mode = AnimationPlayer::PlayRequest::InterruptMode;

constexpr float OutFade = 0.3f;

// Whether waiting for it makes sense: it has a length, moves forward, and nobody has stopped it on the way.
bool MakesProgress(const Engine::ClipState* state) {
    return state && state->Length() > 0 && state->Speed() > 0 && (state->IsPlaying() || state->NormalizedTime() >= 1);
}

}  // namespace

void AnimationPlayer::OnCreate() {
    if (!animator) animator = GetInChildren<Engine::StateMachine>();
}

Engine::ClipState* AnimationPlayer::Play(Engine::Clip* clip, float fadeLength, float normalizedTime, float speed) {
    if (!clip) return nullptr;
    auto* clips = Host()->GetOrAdd<Engine::ClipPlayer>();
    const std::string name = clip->Name();
    Engine::ClipState* state = clips->State(name);
    if (!state || state->Clip() != clip) state = clips->AddClip(clip, name);
    clips->CrossFade(name, fadeLength);
    state->SetNormalizedTime(normalizedTime);
    state->SetSpeed(speed);
    return state;
}

void AnimationPlayer::Play(PlayRequest request, bool instant, Engine::Action onComplete) {
    if (request.loops == 0) request.loops = 1;
    Engine::Clip* clip = request.MainClip();
    if (request.loops != 1 && clip && !clip->IsLooping()) {
        Engine::Log::Warning(clip->Name() + " is not a looped animation");
    }
    EnableEvents(!instant);

    // On a sleeping object no routine runs, and nobody would see it.
    if ((instant && !request.IsEndless()) || !Host()->ActiveInHierarchy()) {
        FinishAllPendingAnimations();
        Play(clip, 0, 1, 1);
        onComplete();
        return;
    }
    queuedAnim = AnimData{std::move(request), std::move(onComplete)};
    if (currentAnim) {
        Interrupt(*queuedAnim);
    } else {
        Engine::StartRoutine(this, WaitForAnimToFinish());
    }
}

void AnimationPlayer::FinishAllPendingAnimations() {
    Engine::StopAllRoutines(this);
    stops++;
    currentAnim.reset();
    queuedAnim.reset();
    animState = nullptr;
}

void AnimationPlayer::Interrupt(AnimData& next) {
    const Mode mode = next.request.interruptMode;
    if (mode == Mode::Wait && loops < 0) {
        Engine::Log::Error("Waiting for an infinite looped anim");
        next.onComplete = {};  // its turn will never come
    } else if (mode == Mode::WaitNextLoopAndOut) {
        const bool inLoop = animState && animState->Clip() == currentAnim->request.MainClip();
        loops = inLoop ? int(std::ceil(animState->NormalizedTime())) : 0;
    }
}

void AnimationPlayer::EnableEvents(bool enable) const {
    auto* events = animator ? animator->Get<AnimationEvents>() : Get<AnimationEvents>();
    if (events) events->SetEnabled(enable);
}

Engine::Routine AnimationPlayer::WaitForAnimToFinish() {
    const int stopsBefore = stops;
    while (queuedAnim) {
        currentAnim = std::exchange(queuedAnim, std::nullopt);
        const PlayRequest request = currentAnim->request;
        loops = request.loops;
        float fade = request.crossFadeLength;

        if (Engine::Clip* in = request.loopAnim.InClip()) {
            animState = Play(in, std::exchange(fade, 0), 0, request.speed);
            while (!IsClipOver()) co_await Engine::NextFrame{};
        }
        co_await PlayLoop(fade);
        if (Engine::Clip* out = request.loopAnim.OutClip()) {
            animState = Play(out, OutFade, 0, request.speed);
            while (!IsClipOver() && !IsNext(Mode::Immediate)) co_await Engine::NextFrame{};
        }

        // Either call may stop this routine and start another, whose request must then be left alone.
        OnStopPlaying(request);
        if (stops == stopsBefore && !queuedAnim) std::exchange(currentAnim->onComplete, {})();
        if (stops != stopsBefore) co_return;
        currentAnim.reset();
        animState = nullptr;
    }
}

Engine::Routine AnimationPlayer::PlayLoop(float fade) {
    const PlayRequest& request = currentAnim->request;
    animState = Play(request.MainClip(), fade, 0, request.speed);
    while (KeepsLooping()) {
        if (!animState->Clip()->IsLooping() && animState->NormalizedTime() >= 1) {
            Play(request.MainClip(), 0, 0, request.speed);
            if (loops > 0) loops--;
        }
        co_await Engine::NextFrame{};
    }
    loops = 0;
}

bool AnimationPlayer::KeepsLooping() const {
    if (!MakesProgress(animState) || IsNext(Mode::WaitLoopOut) || IsNext(Mode::Immediate)) return false;
    return loops < 0 || animState->NormalizedTime() < float(loops);
}

bool AnimationPlayer::IsNext(Mode mode) const {
    return queuedAnim && queuedAnim->request.interruptMode == mode;
}

bool AnimationPlayer::IsClipOver() const {
    return !MakesProgress(animState) || animState->NormalizedTime() >= 1;
}
