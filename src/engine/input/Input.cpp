/*
 * Turns window events and simulated input into one queue of happenings and plays it out once a
 * frame. OnWindowEvent and most of the Simulate functions just add to the queue; Update clears
 * what held for the last frame, moves the wheel's fingers and passes what is due to Happen. Happen
 * offers a happening to the debug interface first, then changes the shared state that the asking
 * functions read, and then tells the current EventSystem or the active TextInput. A few facts,
 * such as mouseHeld, the wheel and the gyroscope rate, change as soon as an event arrives.
 */
#include "engine/input/Input.h"

#include <SDL.h>

#include <set>

#include "engine/Game.h"
#include "engine/debug/DebugPass.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Window.h"
#include "engine/input/EventSystem.h"
#include "engine/objects/Life.h"
#include "engine/ui/TextInput.h"

namespace Engine::Input {

namespace {

// The mouse's second finger stands on the other side of the screen's middle.
constexpr int mouse = 0;
constexpr int mirror = 1;

// Erase is apart from KeyDown because a held Backspace repeats: each repeat queues an Erase, while
// KeyDown is queued for the first one alone.
enum class Act { Press, Grab, Move, Release, KeyDown, KeyUp, Type, Erase };

// Many callers fill this by position, as in {Act::KeyUp, 0, {0, 0}, key, "", 1}, so the order of
// the fields must stay.
struct Happening {
    Act act;
    int finger = 0;
    Vector2 position{0, 0};
    Key key = Key::None;
    std::string letters;
    // With 0 it is played in the next Update, with 1 in the one after that.
    int wait = 0;          // frames
    Vector2 target{0, 0};  // of a grab
};

// The wheel spreads or closes two fingers around the mouse, for as long as it turns.
struct Wheel {
    // From 12, twelve calls of TurnWheel still move the fingers and the thirteenth lifts them.
    static constexpr int restFrames = 12;  // after the last turn the fingers go
    // The goal stays between 1/4 and 4. Each frame closes 0.3 of the gap to it: from 1 towards
    // 1.12, the first step gives 1.036.
    static constexpr float perNotch = 1.12f, most = 4, easing = 0.3f;

    Vector2 centre{0, 0};
    float spread = 1, goal = 1;
    int rest = restFrames;

    // The fingers stand level with the centre, left and right of it. On a 1920 by 1080 screen the
    // reach is 108 pixels at spread 1, 27 at 1/4 and 432 at 4.
    Vector2 PlaceOf(int finger) const {
        const float reach = std::min(Screen::Width(), Screen::Height()) * 0.1f * spread;
        return centre + Vector2(finger == mouse ? -reach : reach, 0);
    }
};

struct State {
    std::vector<Happening> waiting;
    // In order of pressing. The front one is the primary, which the Pointer functions follow; when
    // it goes, the next takes its place.
    std::vector<Touch> touches;
    // A key stays in held until its KeyUp is played; the other two are emptied by each Update.
    std::set<Key> held, pressed, released;
    std::map<std::int64_t, int> fingers;  // of the touch screen, by the system's names
    bool multiTouch = false;
    bool pointerPressed = false;
    bool pointerReleased = false;
    Vector2 pointer{0, 0};
    Vector3 turning{0, 0, 0};
    // Set when the event arrives, not when the press is played, so that later events of the same
    // frame already see it.
    bool mouseHeld = false;
    std::optional<Wheel> wheel;
    bool gyroscopeOn = false;
    SDL_Sensor* gyroscope = nullptr;
};
State state;

// The result points into the vector, so it must not be used after a touch is added or erased.
Touch* FindTouch(int finger) {
    for (Touch& touch : state.touches) {
        if (touch.fingerId == finger) return &touch;
    }
    return nullptr;
}

// True means that the debug interface took it and the game never hears of it. KeyUp is not
// offered, so a held key is let go in any case.
bool IsForDebugInterface(const Happening& one) {
    switch (one.act) {
        case Act::Press:
            return DebugPass::TakePress(one.finger, one.position);
        case Act::Move:
            return DebugPass::TakeMove(one.finger, one.position);
        case Act::Release:
            return DebugPass::TakeRelease(one.finger, one.position);
        case Act::KeyDown:
            return DebugPass::TakeKey(one.key == Key::Backspace ? Key::None : one.key);  // that comes as Erase too
        case Act::Erase:
            return DebugPass::TakeKey(Key::Backspace);
        case Act::Type:
            return DebugPass::TakeText(one.letters);
        default:
            return false;
    }
}

void Happen(const Happening& one) {
    if (IsForDebugInterface(one)) return;
    Touch* touch = FindTouch(one.finger);
    // Without any touch the finger counts as primary too: the first press becomes the pointer, and
    // a mouse moving with no button down still carries it along.
    const bool isPrimary = touch ? touch == &state.touches.front() : state.touches.empty();
    switch (one.act) {
        case Act::Press:
            // A finger that is already down cannot press again, and a second one needs
            // multi-touch. The release of a refused finger finds no touch and does nothing.
            if (touch || (!state.touches.empty() && !state.multiTouch)) return;
            state.touches.push_back({one.finger, one.position});
            if (isPrimary) {
                state.pointerPressed = true;
                state.pointer = one.position;
            }
            if (EventSystem* system = EventSystem::Current()) system->Press(one.finger, one.position);
            break;
        // Leaves pointerPressed and the pointer alone, so a made-up finger does not look like a
        // press to those who ask.
        case Act::Grab:
            if (touch) return;
            state.touches.push_back({one.finger, one.position});
            if (EventSystem* system = EventSystem::Current()) system->Grab(one.finger, one.position, one.target);
            break;
        case Act::Move:
            if (isPrimary && !state.wheel) state.pointer = one.position;
            if (!touch) return;
            touch->position = one.position;
            if (EventSystem* system = EventSystem::Current()) system->Move(one.finger, one.position);
            break;
        case Act::Release:
            if (!touch) return;
            if (isPrimary && !state.wheel) {
                state.pointerReleased = true;
                state.pointer = one.position;
            }
            // The touch is gone before the EventSystem is told, so a handler that asks Touches()
            // no longer finds it. From here on the touch pointer is stale; use the happening's own
            // values.
            state.touches.erase(state.touches.begin() + (touch - state.touches.data()));
            if (EventSystem* system = EventSystem::Current()) system->Release(one.finger, one.position);
            break;
        case Act::KeyDown:
            if (state.held.insert(one.key).second) state.pressed.insert(one.key);
            if (one.key == Key::Enter && TextInput::Active()) TextInput::Active()->Submit();
            break;
        case Act::KeyUp:
            // Only a key that was held counts as released, so a second KeyUp, as after a loss of
            // focus, changes nothing.
            if (state.held.erase(one.key)) state.released.insert(one.key);
            break;
        case Act::Type:
            if (TextInput::Active()) TextInput::Active()->Type(one.letters);
            break;
        case Act::Erase:
            if (TextInput::Active()) TextInput::Active()->Erase();
            break;
    }
}

void Add(Happening happening) {
    state.waiting.push_back(std::move(happening));
}

// The ranges rely on Key listing letters, digits and function keys without gaps: SDLK_c is A + 2,
// which is C. Left and right modifiers become one key, and unlisted codes give None.
Key KeyOf(int code) {
    if (code >= SDLK_a && code <= SDLK_z) return Key(int(Key::A) + code - SDLK_a);
    if (code >= SDLK_0 && code <= SDLK_9) return Key(int(Key::Digit0) + code - SDLK_0);
    if (code >= SDLK_F1 && code <= SDLK_F12) return Key(int(Key::F1) + code - SDLK_F1);
    switch (code) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK:
            return Key::Escape;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return Key::Enter;
        case SDLK_SPACE:
            return Key::Space;
        case SDLK_BACKSPACE:
            return Key::Backspace;
        case SDLK_DELETE:
            return Key::Delete;
        case SDLK_TAB:
            return Key::Tab;
        case SDLK_LEFT:
            return Key::Left;
        case SDLK_RIGHT:
            return Key::Right;
        case SDLK_UP:
            return Key::Up;
        case SDLK_DOWN:
            return Key::Down;
        case SDLK_PAGEUP:
            return Key::PageUp;
        case SDLK_PAGEDOWN:
            return Key::PageDown;
        case SDLK_HOME:
            return Key::Home;
        case SDLK_END:
            return Key::End;
        case SDLK_LSHIFT:
        case SDLK_RSHIFT:
            return Key::Shift;
        case SDLK_LCTRL:
        case SDLK_RCTRL:
            return Key::Control;
        case SDLK_LALT:
        case SDLK_RALT:
            return Key::Alt;
        default:
            return Key::None;
    }
}

// The point opposite through the middle: on 1920 by 1080, (500, 300) gives (1420, 780).
Vector2 Mirrored(Vector2 position) {
    return Screen::Size() - position;
}

// Gives a new name the smallest free number. With 0 and 1 down, lifting 0 frees it, and the next
// finger becomes 0 again.
int FingerOf(std::int64_t name) {
    if (const auto found = state.fingers.find(name); found != state.fingers.end()) return found->second;
    int id = 0;
    while (std::any_of(state.fingers.begin(), state.fingers.end(), [&](const auto& one) { return one.second == id; }))
        id++;
    return state.fingers[name] = id;
}

void Grab(int finger, Vector2 position, Vector2 target) {
    Add({.act = Act::Grab, .finger = finger, .position = position, .target = target});
}

// The mirror goes first. Were the mouse to go before it, the mirror would become primary and its
// release would throw the pointer to the other side of the screen. Without a mirror touch, Happen
// ignores that release.
void ReleaseMouse(Vector2 position) {
    state.mouseHeld = false;
    Add({Act::Release, mirror, Mirrored(position)});
    Add({Act::Release, mouse, position});
}

void OnWheel(float notches, Vector2 position) {
    if (DebugPass::TakeWheel(notches, position)) return;
    if (!state.multiTouch || state.mouseHeld || notches == 0) return;
    if (!state.wheel) {
        if (!state.touches.empty()) return;
        state.wheel = Wheel{position};
        // Both fingers take hold of what lies under the mouse, although they stand to either side
        // of it.
        for (const int finger : {mouse, mirror}) Grab(finger, state.wheel->PlaceOf(finger), position);
    }
    Wheel& wheel = *state.wheel;
    wheel.rest = Wheel::restFrames;
    // Notches multiply: two from 1 give 1.2544, and one the other way gives about 0.89.
    wheel.goal = std::clamp(wheel.goal * std::pow(Wheel::perNotch, notches), 1 / Wheel::most, Wheel::most);
}

// Plays the releases at once instead of queueing them. The wheel is reset last, because Happen
// uses it to tell that these are not releases of the pointer.
void EndWheel() {
    for (const int finger : {mirror, mouse}) {
        Guarded(nullptr, [&] { Happen({Act::Release, finger, state.wheel->PlaceOf(finger)}); });
    }
    state.wheel.reset();
}

void TurnWheel() {
    if (!state.wheel) return;
    Wheel& wheel = *state.wheel;
    if (wheel.rest-- == 0) return EndWheel();
    wheel.spread = Lerp(wheel.spread, wheel.goal, Wheel::easing);
    // These moves queue up behind the grabs from OnWheel, so the fingers are down before they
    // move.
    for (const int finger : {mouse, mirror}) Add({Act::Move, finger, wheel.PlaceOf(finger)});
}

}  // namespace

bool KeyPressed(Key key) {
    return state.pressed.contains(key);
}
bool KeyHeld(Key key) {
    return state.held.contains(key) || state.pressed.contains(key);  // some taps are shorter than a frame
}
bool KeyReleased(Key key) {
    return state.released.contains(key);
}
bool BackPressed() {
    return KeyPressed(Key::Escape);
}
const std::vector<Touch>& Touches() {
    return state.touches;
}
bool MultiTouch() {
    return state.multiTouch;
}
void SetMultiTouch(bool value) {
    state.multiTouch = value;
}
bool PointerPressed() {
    return state.pointerPressed;
}
// The wheel's fingers are listed in Touches() but do not count as the pointer.
bool PointerHeld() {
    return !state.touches.empty() && !state.wheel;
}
bool PointerReleased() {
    return state.pointerReleased;
}
Vector2 PointerPosition() {
    return state.pointer;
}

void EnableGyroscope(bool on) {
    state.gyroscopeOn = on;
    if (!on && state.gyroscope) SDL_SensorClose(std::exchange(state.gyroscope, nullptr));
    // With no window open just the switch is set, which is enough for SimulateGyroscope to be
    // heard.
    if (!on || state.gyroscope || !Window::IsOpen()) return;
    if (!SDL_WasInit(SDL_INIT_SENSOR) && SDL_InitSubSystem(SDL_INIT_SENSOR) != 0) return;
    for (int i = 0; i < SDL_NumSensors() && !state.gyroscope; i++) {
        if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_GYRO) state.gyroscope = SDL_SensorOpen(i);
    }
}
Vector3 GyroscopeRate() {
    return state.gyroscopeOn ? state.turning : Zero;
}

void SimulatePress(Vector2 screen, int finger) {
    Add({Act::Press, finger, screen});
}
void SimulateMove(Vector2 screen, int finger) {
    Add({Act::Move, finger, screen});
}
void SimulateRelease(Vector2 screen, int finger) {
    Add({Act::Release, finger, screen});
}
void SimulateTap(Vector2 screen, int finger) {
    Add({Act::Press, finger, screen});
    // Waits one frame, so the touch is seen as held in between.
    Add({Act::Release, finger, screen, Key::None, "", 1});
}
void SimulateWheel(Vector2 screen, float notches) {
    OnWheel(notches, screen);
}
void SimulateGyroscope(Vector3 rate) {
    state.turning = rate;
}
void SimulateKey(Key key) {
    Add({Act::KeyDown, 0, {0, 0}, key});
    Add({Act::KeyUp, 0, {0, 0}, key, "", 1});
}
void SimulateText(std::string_view letters) {
    Add({Act::Type, 0, {0, 0}, Key::None, std::string(letters)});
}

void OnWindowEvent(const SDL_Event& event) {
    const bool isTouch = (event.type == SDL_MOUSEMOTION && event.motion.which == SDL_TOUCH_MOUSEID) ||
                         ((event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_MOUSEBUTTONUP) &&
                          event.button.which == SDL_TOUCH_MOUSEID);
    if (isTouch) return;  // the same touch comes as a finger too
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN: {
            if (event.button.button != SDL_BUTTON_LEFT) return;
            const Vector2 position = Window::ToScreen(event.button.x, event.button.y);
            state.mouseHeld = true;
            Add({Act::Press, mouse, position});
            // Queued after the mouse's press, which keeps the mouse the primary touch.
            if (state.multiTouch && (SDL_GetModState() & KMOD_CTRL)) Grab(mirror, Mirrored(position), position);
            break;
        }
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT) ReleaseMouse(Window::ToScreen(event.button.x, event.button.y));
            break;
        case SDL_MOUSEMOTION: {
            // The wheel is using finger 0, and a hovering mouse would drag it away.
            if (state.wheel && !state.mouseHeld) return;
            const Vector2 position = Window::ToScreen(event.motion.x, event.motion.y);
            Add({Act::Move, mouse, position});
            if (FindTouch(mirror)) Add({Act::Move, mirror, Mirrored(position)});
            break;
        }
        case SDL_MOUSEWHEEL: {
            int x = 0;
            int y = 0;
            SDL_GetMouseState(&x, &y);
            OnWheel(event.wheel.preciseY, Window::ToScreen(x, y));
            break;
        }
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            const int finger = FingerOf(event.tfinger.fingerId);
            // SDL gives fingers from 0 to 1 with y downward, so y is turned over: (0.25, 0.25) on
            // 1920 by 1080 becomes (480, 810).
            const Vector2 position = Vector2(event.tfinger.x, 1 - event.tfinger.y) * Screen::Size();
            const Act act = event.type == SDL_FINGERDOWN ? Act::Press
                            : event.type == SDL_FINGERUP ? Act::Release
                                                         : Act::Move;
            // Frees the number only after FingerOf has read it. A new finger may reuse it in the
            // same frame, since the queue plays this release first.
            if (act == Act::Release) state.fingers.erase(event.tfinger.fingerId);
            Add({act, finger, position});
            break;
        }
        case SDL_KEYDOWN:
            // Stands before the check for repeats, so that holding Backspace goes on erasing.
            if (event.key.keysym.sym == SDLK_BACKSPACE) Add({Act::Erase});
            if (event.key.repeat) return;
            Add({Act::KeyDown, 0, {0, 0}, KeyOf(event.key.keysym.sym)});
            break;
        case SDL_KEYUP:
            Add({Act::KeyUp, 0, {0, 0}, KeyOf(event.key.keysym.sym)});
            break;
        case SDL_TEXTINPUT:
            Add({Act::Type, 0, {0, 0}, Key::None, event.text.text});
            break;
        case SDL_SENSORUPDATE:
            state.turning = {event.sensor.data[0], event.sensor.data[1], event.sensor.data[2]};
            break;
        case SDL_WINDOWEVENT:
            // What is released while the window is not in front is never told.
            if (event.window.event != SDL_WINDOWEVENT_FOCUS_LOST) return;
            // Queued rather than erased here, so that KeyReleased reports these keys as well.
            for (const Key key : state.held) Add({Act::KeyUp, 0, {0, 0}, key});
            if (state.mouseHeld) ReleaseMouse(state.pointer);
            break;
        default:
            break;
    }
}

void Update() {
    if (!Window::OnEvent) Window::OnEvent = &OnWindowEvent;
    state.pressed.clear();
    state.released.clear();
    state.pointerPressed = state.pointerReleased = false;
    // A true press takes over from the wheel.
    if (state.wheel && std::ranges::count(state.waiting, Act::Press, &Happening::act)) {
        // Grabs still in the queue would put fingers down after the wheel that should lift them is
        // gone.
        std::erase_if(state.waiting, [](const Happening& one) { return one.act == Act::Grab; });
        // Comes before the queue is played, so the true press finds finger 0 free.
        EndWheel();
    }
    TurnWheel();
    if (state.waiting.empty()) return;
    std::vector<Happening> now;
    // What handlers queue while this runs lands in the emptied list and waits for the next frame,
    // and the loop's own list does not change under it.
    now.swap(state.waiting);
    for (Happening& one : now) {
        if (one.wait > 0) {
            one.wait--;
            state.waiting.push_back(std::move(one));
        } else {
            Guarded(nullptr, [&] { Happen(one); });  // or a release could be lost
        }
    }
}

void Reset() {
    // Must come before the state is replaced, or the open sensor's pointer would be lost without
    // closing it.
    EnableGyroscope(false);
    state = State();
}

namespace {
const Game::Reset forgetsInput(&Reset);
}  // namespace

}  // namespace Engine::Input
