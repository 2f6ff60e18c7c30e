/*
 * Plays clips on an object, several at once while they fade over. Each clip has a named state, and
 * shown lists those that form the pose, from the bottom up: each is mixed by its weight into what
 * the ones before it wrote. StepAll runs the players that have work; Step then moves every state
 * on, writes its pose and raises its events. Events may start, stop or destroy things, so Step
 * looks again at what it holds after them.
 */
#include "engine/animation/ClipPlayer.h"

#include "engine/Game.h"
#include "engine/Time.h"
#include "engine/animation/ClipBinding.h"

namespace Engine {

REGISTER_CLASS(ClipPlayer)

namespace {

std::vector<Ref<ClipPlayer>>& PlayersAtWork() {
    // Never freed, so the list is still there while other static objects are destroyed at exit.
    static auto* list = new std::vector<Ref<ClipPlayer>>();
    return *list;
}

}  // namespace

float ClipState::Length() const {
    return clip ? clip->Length() : 0;
}

void ClipState::SetTime(float value) {
    time = value;
    // Start keeps a time set here instead of beginning anew, and events at exactly this time are
    // called.
    atRest = false;
    fresh = true;
    // A clip that has ended but still lies on top plays on from the new time.
    if (!playing && !player->shown.empty() && player->shown.back() == this) player->Run(*this);
}

float ClipState::NormalizedTime() const {
    const float length = Length();
    return length > 0 ? time / length : 1;
}

void ClipPlayer::Prepare() const {
    // The flag is set before the loop, because AddClip calls Prepare again.
    if (std::exchange(prepared, true)) return;
    for (const Ref<Clip>& clip : clips) {
        if (clip) const_cast<ClipPlayer*>(this)->AddClip(clip, clip->Name());
    }
}

ClipState* ClipPlayer::AddClip(Clip* clip, std::string_view name) {
    if (!clip) return nullptr;
    Prepare();
    ClipState* state = State(name);
    // A known name keeps its state, so pointers to it stay good; only the clip and its binding are
    // replaced.
    if (state) {
        Halt(*state);
        state->binding.reset();
    } else {
        state = states.emplace_back(std::make_unique<ClipState>()).get();
        state->player = this;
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
    // A clip that already plays isn't started over. It goes on from its time while the others are
    // halted.
    const bool goesOn = state->playing;
    if (goesOn && shown.size() == 1) return true;
    // Halt takes states out of shown, so the loop needs a copy.
    for (ClipState* other : std::vector<ClipState*>(shown)) {
        if (other != state) Halt(*other);
    }
    // A state that has ended may still be listed, and Start adds it again.
    if (!goesOn) std::erase(shown, state);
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
    // Fading a clip into itself needs two of it: echo takes over its place and pose below while
    // the state starts again on top. This has to come before Halt, which would remove the state
    // and lose the place. There is one echo, so an older one is dropped.
    if (std::ranges::count(shown, state)) {
        std::erase(shown, &echo);
        echo = *state;
        std::ranges::replace(shown, state, &echo);
    }
    Halt(*state);
    if (seconds <= 0) {
        Play(name);
        return state;
    }
    // With nothing below there is nothing to fade from. Otherwise 0.5 seconds give a fade of 2,
    // and a step of 0.02 adds 0.04 to the weight.
    state->weight = shown.empty() ? 1 : 0;
    state->fade = 1 / seconds;
    Start(*state);
    return state;
}

void ClipPlayer::Start(ClipState& state) {
    // Backwards a clip begins at its end.
    if (state.atRest) state.time = state.speed < 0 ? state.Length() : 0;
    state.atRest = false;
    state.fresh = true;
    if (!state.binding || !state.binding->IsComplete())
        state.binding = std::make_shared<ClipBinding>(*Host(), *state.clip);
    state.binding->Restart();
    shown.push_back(&state);
    Run(state);
}

void ClipPlayer::Run(ClipState& state) {
    state.playing = true;
    unseen = true;
    // The flag keeps a player from being listed twice; StepAll clears it when the player leaves
    // the list.
    if (!std::exchange(listed, true)) PlayersAtWork().push_back(this);
}

void ClipPlayer::Halt(ClipState& state) {
    std::erase(shown, &state);
    // Only a clip cut short goes back to 0; one that has ended keeps its time.
    if (state.playing) state.time = 0;
    state.playing = false;
    state.atRest = true;
}

void ClipPlayer::Rebind() {
    for (const auto& state : states) state->binding.reset();
    // Show uses the binding without a check, so states on display get a new one at once. The
    // others get theirs in Start.
    for (ClipState* state : shown) {
        if (state->clip) state->binding = std::make_shared<ClipBinding>(*Host(), *state->clip);
    }
    unseen = true;
}

void ClipPlayer::Stop() {
    while (!shown.empty()) Halt(*shown.back());
}

void ClipPlayer::Stop(std::string_view name) {
    ClipState* state = State(name);
    if (state && state->playing) Halt(*state);
}

bool ClipPlayer::IsPlaying() const {
    return std::ranges::any_of(shown, &ClipState::IsPlaying);
}

bool ClipPlayer::HasWork() const {
    // Clips that have ended still need steps while one fades in over another.
    return IsPlaying() || shown.size() > 1;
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
    for (std::size_t i = 0; i < shown.size(); i++) Show(*shown[i]);
}

void ClipPlayer::Show(ClipState& state) {
    if (!state.clip) return;
    if (state.binding->HasLosses()) state.binding = std::make_shared<ClipBinding>(*Host(), *state.clip);
    const auto binding = state.binding;  // a clip may switch off what plays it
    const float length = state.Length();
    const bool loops = state.clip->IsLooping();
    binding->Apply(loops ? std::max(state.time, 0.0f) : std::clamp(state.time, 0.0f, length), state.weight);
}

void ClipPlayer::Step(float delta) {
    if (!HasWork()) return;
    unseen = false;
    // Tells after the events whether this player still exists, before a member is touched.
    const Ref<ClipPlayer> self = this;
    stepping = shown;  // events may start and stop clips
    for (ClipState* state : stepping) {
        // An event of an earlier state may have halted this one.
        if (!std::ranges::count(shown, state)) continue;
        Clip* clip = state->clip;
        if (!clip) {
            Halt(*state);
            continue;
        }
        state->weight = std::min(state->weight + state->fade * delta, 1.0f);
        // An ended clip holds its pose, so that a fade has something to mix with.
        if (!state->playing) {
            Show(*state);
            continue;
        }
        ClipCursor cursor{state->time, state->fresh};
        const ClipCursor::Stretch stretch = cursor.Advance(*clip, delta * state->speed);
        // Stored before the events are called, so they see the new time and a SetTime of theirs
        // isn't overwritten.
        state->time = cursor.time;
        state->fresh = cursor.fresh;
        Show(*state);
        // An echo only lends its pose; its events would come on top of those of the restarted
        // clip.
        if (state != &echo) RaiseClipEvents(Host(), *clip, stretch, [&] { return state->playing; });
        if (!self) return;
        // If an event has stopped the clip or set another time, the end reached here no longer
        // counts.
        if (stretch.ended && state->playing && state->time == cursor.time) {
            state->playing = false;
            state->atRest = true;
        }
    }
    // Under a clip that is wholly faded in, the earlier ones have nothing more to show.
    while (shown.size() > 1 && shown.back()->weight >= 1) Halt(*shown.front());
}

void ClipPlayer::StepAll() {
    const float delta = Time::Delta();
    if (delta <= 0) return;
    auto& players = PlayersAtWork();
    // Events may list more players meanwhile. An index survives the growth of the list, and the
    // fixed count leaves the new ones for the next call.
    for (std::size_t i = 0, count = players.size(); i < count; i++) {
        if (ClipPlayer* player = players[i]) player->Step(delta);
    }
    // Removal waits until all have been stepped, so no index shifts under the loop.
    std::erase_if(players, [](const Ref<ClipPlayer>& player) {
        if (player && player->HasWork()) return false;
        if (player) player->listed = false;
        return true;
    });
}

namespace {
const Game::Reset forgetsPlayers([] { PlayersAtWork().clear(); });
}  // namespace

}  // namespace Engine
