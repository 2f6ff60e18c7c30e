#include "engine/animation/ClipPlayer.h"

#include "engine/Game.h"
#include "engine/Time.h"
#include "engine/animation/ClipBinding.h"

namespace Engine {

REGISTER_CLASS(ClipPlayer)

namespace {

std::vector<Ref<ClipPlayer>>& PlayersAtWork() {
    static auto* list = new std::vector<Ref<ClipPlayer>>();
    return *list;
}

}  // namespace

float ClipState::Length() const {
    return clip ? clip->Length() : 0;
}

void ClipState::SetTime(float value) {
    time = value;
    atRest = false;
    fresh = true;
}

float ClipState::NormalizedTime() const {
    const float length = Length();
    return length > 0 ? time / length : 1;
}

void ClipPlayer::Prepare() const {
    if (std::exchange(prepared, true)) return;
    for (const Ref<Clip>& clip : clips) {
        if (clip) const_cast<ClipPlayer*>(this)->AddClip(clip, clip->Name());
    }
}

ClipState* ClipPlayer::AddClip(Clip* clip, std::string_view name) {
    if (!clip) return nullptr;
    Prepare();
    ClipState* state = State(name);
    if (state) {
        Halt(*state);
        state->binding.reset();
    } else {
        state = states.emplace_back(std::make_unique<ClipState>()).get();
        state->name = name;
    }
    state->clip = clip;
    return state;
}

ClipState* ClipPlayer::State(std::string_view name) const {
    Prepare();
    for (const auto& state : states) {
        if (state->name == name) return state.get();
    }
    return nullptr;
}

std::vector<ClipState*> ClipPlayer::States() const {
    Prepare();
    std::vector<ClipState*> all;
    for (const auto& state : states) all.push_back(state.get());
    return all;
}

bool ClipPlayer::Play(std::string_view name) {
    ClipState* state = State(name);
    if (!state || !ActiveAndEnabled()) return false;
    if (state->playing && playing.size() == 1) return true;
    const bool goesOn = state->playing;
    for (ClipState* other : std::vector<ClipState*>(playing)) {
        if (other != state) Halt(*other);
    }
    state->weight = 1;
    state->fade = 0;
    if (!goesOn) Start(*state);
    return true;
}

bool ClipPlayer::Play() {
    Prepare();
    return !states.empty() && Play(states.front()->name);
}

ClipState* ClipPlayer::CrossFade(std::string_view name, float seconds) {
    ClipState* state = State(name);
    if (!state || !ActiveAndEnabled()) return state;
    Halt(*state);
    if (seconds <= 0) {
        Play(name);
        return state;
    }
    state->weight = playing.empty() ? 1 : 0;
    state->fade = 1 / seconds;
    Start(*state);
    return state;
}

void ClipPlayer::Start(ClipState& state) {
    if (state.atRest) state.time = state.speed < 0 ? state.Length() : 0;
    state.atRest = false;
    state.fresh = true;
    state.playing = true;
    if (!state.binding || !state.binding->IsComplete())
        state.binding = std::make_shared<ClipBinding>(*Host(), *state.clip);
    state.binding->Restart();
    playing.push_back(&state);
    unseen = true;
    if (!std::exchange(listed, true)) PlayersAtWork().push_back(this);
}

void ClipPlayer::Halt(ClipState& state) {
    std::erase(playing, &state);
    state.playing = false;
    state.atRest = true;
    state.time = 0;
}

void ClipPlayer::Stop() {
    while (!playing.empty()) Halt(*playing.back());
}

void ClipPlayer::Stop(std::string_view name) {
    ClipState* state = State(name);
    if (state && state->playing) Halt(*state);
}

bool ClipPlayer::IsPlaying() const {
    return !playing.empty();
}

bool ClipPlayer::IsPlaying(std::string_view name) const {
    const ClipState* state = State(name);
    return state && state->playing;
}

void ClipPlayer::OnEnable() {
    if (playAutomatically) Play();
}

void ClipPlayer::OnDisable() {
    Stop();
}

// What was started after the animation step must not be drawn unposed.
void ClipPlayer::OnLateUpdate() {
    if (!std::exchange(unseen, false)) return;
    for (std::size_t i = 0; i < playing.size(); i++) Show(*playing[i]);
}

void ClipPlayer::Show(ClipState& state) {
    const auto binding = state.binding;  // a clip may switch off what plays it
    const float length = state.Length();
    const bool loops = state.clip && state.clip->IsLooping();
    binding->Apply(loops ? std::max(state.time, 0.0f) : std::clamp(state.time, 0.0f, length), state.weight);
}

void ClipPlayer::Step(float delta) {
    unseen = false;
    const Ref<ClipPlayer> self = this;
    stepping = playing;  // events may start and stop clips
    for (ClipState* state : stepping) {
        if (!state->playing) continue;
        Clip* clip = state->clip;
        if (!clip) {
            Halt(*state);
            continue;
        }
        ClipCursor cursor{state->time, state->fresh};
        const ClipCursor::Stretch stretch = cursor.Advance(*clip, delta * state->speed);
        state->time = cursor.time;
        state->fresh = cursor.fresh;
        if (state->fade > 0) {
            state->weight = std::min(state->weight + state->fade * delta, 1.0f);
            if (state->weight >= 1) state->fade = 0;
        }
        Show(*state);
        RaiseClipEvents(Host(), *clip, stretch, [&] { return state->playing; });
        if (!self) return;
        if (stretch.ended && state->playing && state->time == cursor.time) {
            std::erase(playing, state);
            state->playing = false;
            state->atRest = true;
        }
    }
    // Under a clip that is wholly faded in, the earlier ones have nothing more to show.
    while (playing.size() > 1 && playing.back()->weight >= 1) Halt(*playing.front());
}

void ClipPlayer::StepAll() {
    const float delta = Time::Delta();
    if (delta <= 0) return;
    auto& players = PlayersAtWork();
    for (std::size_t i = 0, count = players.size(); i < count; i++) {
        if (ClipPlayer* player = players[i]) player->Step(delta);
    }
    std::erase_if(players, [](const Ref<ClipPlayer>& player) {
        if (player && player->IsPlaying()) return false;
        if (player) player->listed = false;
        return true;
    });
}

namespace {
[[maybe_unused]] const bool resets = (Game::AddReset([] { PlayersAtWork().clear(); }), true);
}  // namespace

}  // namespace Engine
