/*
 * Runs the debug drawers once a frame through Dear ImGui and hands the triangles that come out to
 * the window's batches. Input arriving between two frames is tested against the areas that the
 * last frame's controls caught, and is queued. Run then feeds one queued stroke to the library,
 * clears those areas and lets the drawers fill them anew. When no drawer is due, context, font and
 * queue are dropped together, and the next one starts afresh.
 */
#include "engine/debug/DebugPass.h"

#include <imgui.h>

#include <bit>
#include <deque>

#include "engine/Game.h"
#include "engine/Time.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Batches.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Texture.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Life.h"
#include "engine/system/Device.h"

namespace Engine {
namespace {

// The library sees the input's state once a frame, so what happens faster waits its turn.
struct Stroke {
    std::optional<bool> down;
    Vector2 position{0, 0};
    std::optional<ImGuiKey> key;
    std::string letters;
};

struct State {
    std::unique_ptr<Texture> font;  // there is a context while there is a font
    // Zero differs from every line height, so the first FitToScreen builds the font.
    float fontSize = 0;
    // Guards Render: the library has no draw data before its first finished frame, nor after
    // Forget.
    bool drawn = false;
    bool typing = false;
    std::vector<DebugUI::Control> shown;
    // In pixels from the top. They outlast Run, because the input asks about them between frames.
    std::vector<Area> catching;

    std::optional<int> finger;  // the one that was pressed on a control
    Vector2 pointer{-1, -1};
    float wheel = 0;
    std::deque<Stroke> strokes;
};

// Never freed: drawers may end after all other statics.
State& TheState() {
    static auto* state = new State;
    return *state;
}
// Kept apart from State, so that Forget does not lose the drawers that are still registered.
std::vector<DebugDrawer*>& Drawers() {
    static auto* drawers = new std::vector<DebugDrawer*>;
    return *drawers;
}

// The input counts y upwards, the controls downwards: on a screen 800 high, y 700 becomes 100.
Vector2 FromTop(Vector2 screen) {
    return {screen.x, Screen::Size().y - screen.y};
}

bool Catches(Vector2 screen) {
    return std::ranges::any_of(TheState().catching, [&](const Area& area) { return area.Contains(FromTop(screen)); });
}

void Render(Batches& batches) {
    if (!TheState().drawn) return;
    const ImDrawData& data = *ImGui::GetDrawData();
    for (const ImDrawList* list : std::span(data.CmdLists, data.CmdListsCount)) {
        for (const ImDrawCmd& command : list->CmdBuffer) {
            const ImVec4 clip = command.ClipRect;
            // The library gives two corners, SDL wants a corner and a size: 10, 20, 110, 60
            // becomes 10, 20, 100, 40.
            const SDL_Rect pixels{int(clip.x), int(clip.y), int(clip.z - clip.x), int(clip.w - clip.y)};
            SDL_Texture* texture = static_cast<Texture*>(command.TextureId)->Ready();
            if (!texture || SDL_RectEmpty(&pixels)) continue;
            batches.Begin(texture, SDL_BLENDMODE_BLEND, pixels);
            // The indices count from the start of the list's vertices. The library uses a vertex
            // offset only for a backend that announces support, and MakeContext announces none.
            for (const ImDrawIdx index : std::span(list->IdxBuffer.Data + command.IdxOffset, command.ElemCount)) {
                const ImDrawVert& corner = list->VtxBuffer[index];
                batches.AddCorner(batches.AddVertex(
                    {{corner.pos.x, corner.pos.y}, std::bit_cast<SDL_Color>(corner.col), {corner.uv.x, corner.uv.y}}));
            }
        }
    }
}

void MakeContext() {
    ImGui::CreateContext();
    ImGuiIO& io = ImGui::GetIO();
    io.IniFilename = nullptr;
    // Each key stands for itself, so FeedInput can index KeysDown with an ImGuiKey.
    for (ImGuiKey key = 0; key < ImGuiKey_COUNT; key++) io.KeyMap[key] = key;
    TheState().font = std::make_unique<Texture>();
    // Stays set after Forget; Render then returns at once, as nothing is drawn.
    Window::OnOverlay = &Render;
}

// Has to come before NewFrame, which reads the display size and locks the font atlas.
void FitToScreen() {
    State& state = TheState();
    ImGuiIO& io = ImGui::GetIO();
    io.DisplaySize = {Screen::Size().x, Screen::Size().y};
    const float size = DebugUI::LineHeight();
    if (size == std::exchange(state.fontSize, size)) return;

    io.Fonts->Clear();
    const std::string file = Resources::FileOf("Fonts/Quicksand-Bold.ttf");
    // With no file the atlas stays empty, and the library puts in its built-in font when the
    // pixels are fetched.
    if (!file.empty()) io.Fonts->AddFontFromFileTTF(file.c_str(), size);
    unsigned char* pixels = nullptr;
    int width = 0, height = 0;
    io.Fonts->GetTexDataAsRGBA32(&pixels, &width, &height);
    state.font->SetPixels(width, height, {pixels, pixels + std::size_t(width) * height * 4});
    io.Fonts->SetTexID(state.font.get());

    // Back to the defaults first, since ScaleAllSizes multiplies what it finds and would add up
    // over several resizes. At a line height of 27 the factor is 1.5, and a frame padding of 6
    // becomes 9.
    ImGuiStyle& style = ImGui::GetStyle() = ImGuiStyle();
    style.WindowPadding = style.ItemSpacing = {4, 4};
    style.FramePadding = {6, 6};
    style.CellPadding = {2, 0};
    style.WindowRounding = style.FrameRounding = style.GrabRounding = 4;
    style.GrabMinSize = 18;
    style.ScaleAllSizes(size / 18);
    // Set after the scaling, so these stay plain pixels.
    style.WindowMinSize = {1, 1};
    style.WindowBorderSize = 0;
    style.Colors[ImGuiCol_WindowBg] = {0.08f, 0.08f, 0.1f, 0.88f};
    style.Colors[ImGuiCol_Button] = {0.2f, 0.33f, 0.52f, 1};
}

void FeedInput() {
    State& state = TheState();
    ImGuiIO& io = ImGui::GetIO();
    // The library insists on a time step above zero.
    io.DeltaTime = std::max(Time::RealDelta(), 1e-4f);
    io.MousePos = {state.pointer.x, state.pointer.y};
    io.MouseWheel = std::exchange(state.wheel, 0);
    // A key must be seen up before it can go down again. Two Backspaces take three frames: down,
    // up, down; the queue waits during the second.
    const bool keyWasDown = std::ranges::count(io.KeysDown, true) > 0;
    std::ranges::fill(io.KeysDown, false);
    if (keyWasDown || state.strokes.empty()) return;

    const Stroke& stroke = state.strokes.front();
    if (stroke.down) {
        io.MouseDown[0] = *stroke.down;
        // The pointer may have moved on since, but the click has to land where it was made.
        io.MousePos = {stroke.position.x, stroke.position.y};
    }
    if (stroke.key) io.KeysDown[*stroke.key] = true;
    io.AddInputCharactersUTF8(stroke.letters.c_str());
    // One stroke a frame: a press and release fed together would leave only the released state,
    // and no click.
    state.strokes.pop_front();
}

// With the last drawer goes all that was under way, so that the next finds no button held.
void Forget() {
    State& state = TheState();
    // The font is the sign that a context exists, so this test must precede the reset of the
    // state.
    if (state.font) ImGui::DestroyContext();
    state = State();
}

const Game::Reset forgetsDrawers(&Forget);

}  // namespace

DebugDrawer::DebugDrawer() {
    Drawers().push_back(this);
}

DebugDrawer::~DebugDrawer() {
    std::erase(Drawers(), this);
}

// Valid until the next Run, which clears and refills the list.
std::span<const DebugUI::Control> DebugUI::Shown() {
    return TheState().shown;
}

namespace DebugPass {

void Run() {
    if (!IsDebugBuild()) return;
    // All of these have started. One that a control makes or enables waits for the next frame.
    std::vector<std::pair<Ref<Component>, DebugDrawer*>> due;
    // Collected before any is called, because a drawer may create or destroy others and so change
    // the list under the loop.
    for (DebugDrawer* drawer : Drawers()) {
        auto* component = dynamic_cast<Component*>(drawer);
        if (component && component->IsAlive() && component->ActiveAndEnabled()) due.emplace_back(component, drawer);
    }
    if (due.empty()) return Forget();

    State& state = TheState();
    if (!state.font) MakeContext();
    FitToScreen();
    FeedInput();
    state.shown.clear();
    state.catching.clear();
    ImGui::NewFrame();
    for (const auto& one : due) {
        // Asked again, since a drawer called earlier may have disabled or destroyed this one.
        if (one.first && one.first->ActiveAndEnabled()) Guarded(one.first, [&] { one.second->OnDebugDraw(); });
    }
    ImGui::Render();
    state.drawn = true;
    const bool wasTyping = std::exchange(state.typing, ImGui::GetIO().WantTextInput);
    if (state.typing && !wasTyping && Window::IsOpen()) SDL_StartTextInput();
}

bool TakePress(int finger, Vector2 screen) {
    State& state = TheState();
    if (!Catches(screen)) {
        TakeKey(Key::Escape);  // a press into the game ends the typing
        return false;
    }
    // A second finger on the controls is kept from the game but presses nothing.
    if (state.finger) return true;
    state.finger = finger;
    state.pointer = FromTop(screen);
    state.strokes.push_back({true, state.pointer});
    return true;
}

bool TakeMove(int finger, Vector2 screen) {
    State& state = TheState();
    // With no finger down the pointer just hovers, and the move still goes to the game. While one
    // is held, other fingers do not shift it.
    if (!state.finger || state.finger == finger) state.pointer = FromTop(screen);
    return state.finger == finger;
}

bool TakeRelease(int finger, Vector2 screen) {
    State& state = TheState();
    // Only the finger decides, not the place: a release outside all areas must still let go of the
    // button.
    if (state.finger != finger) return false;
    state.finger.reset();
    state.pointer = FromTop(screen);
    state.strokes.push_back({false, state.pointer});
    return true;
}

bool TakeWheel(float notches, Vector2 screen) {
    if (!Catches(screen)) return false;
    TheState().pointer = FromTop(screen);
    TheState().wheel += notches;
    return true;
}

bool TakeKey(Key key) {
    // While a text field is being edited all keys are kept from the game, also those that are not
    // in the list below.
    if (!TheState().typing) return false;
    constexpr std::pair<Key, ImGuiKey> editing[]{
        {Key::Enter, ImGuiKey_Enter},   {Key::Escape, ImGuiKey_Escape},  {Key::Backspace, ImGuiKey_Backspace},
        {Key::Delete, ImGuiKey_Delete}, {Key::Left, ImGuiKey_LeftArrow}, {Key::Right, ImGuiKey_RightArrow},
        {Key::Home, ImGuiKey_Home},     {Key::End, ImGuiKey_End}};
    for (const auto& [ours, theirs] : editing) {
        if (ours == key) TheState().strokes.push_back({.key = theirs});
    }
    return true;
}

bool TakeText(std::string_view letters) {
    if (TheState().typing) TheState().strokes.push_back({.letters = std::string(letters)});
    return TheState().typing;
}

int Note(DebugUI::Control control) {
    // Counted before adding, so the first control of a text gets 0 and the second 1.
    const auto before = std::ranges::count(TheState().shown, control.text, &DebugUI::Control::text);
    TheState().shown.push_back(std::move(control));
    return int(before);
}

void CatchPointerIn(Area area) {
    TheState().catching.push_back(area);
}

}  // namespace DebugPass
}  // namespace Engine
