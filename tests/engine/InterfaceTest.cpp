// Layout, texts, buttons, and who hears of the pointer.
#include <SDL_events.h>
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/register/JsonText.h"
#include "engine/system/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextInput.h"

namespace Engine {
namespace {

// Everything the handlers below hear, in order of arrival, across all objects of a test.
std::vector<std::string> heard;

// Joins the lines with blanks and empties the list, so each check sees just what has happened
// since the one before. Calling it without using the result throws away what isn't of interest.
std::string Heard() {
    std::string all;
    for (const std::string& line : heard) all += (all.empty() ? "" : " ") + line;
    heard.clear();
    return all;
}

class Listener : public Component {
public:
    // Keeps hold of the last pointer data, so a test can look at it after the event is over.
    Pointer last;

protected:
    void Hear(const char* what, const Pointer& pointer) {
        heard.push_back(Name() + "." + what);
        last = pointer;
    }
};
// Press and click are heard by separate classes, so that a test can give an object one without the
// other. Listener itself isn't registered, so the description names Component as the base.
class Presser : public Listener, public PointerDownHandler, public PointerUpHandler {
    void OnPointerDown(const Pointer& pointer) override { Hear("down", pointer); }
    void OnPointerUp(const Pointer& pointer) override { Hear("up", pointer); }
    BOOST_DESCRIBE_CLASS(Presser, (Component), (), (), ())
};
class Clicker : public Listener, public PointerClickHandler {
    void OnPointerClick(const Pointer& pointer) override { Hear("click", pointer); }
    BOOST_DESCRIBE_CLASS(Clicker, (Component), (), (), ())
};
class Dragger : public Listener, public BeginDragHandler, public DragHandler, public EndDragHandler {
    void OnBeginDrag(const Pointer& pointer) override {
        Hear("begin", pointer);
        // Copied here because the delta changes with each later move.
        firstWay = pointer->delta;
    }
    void OnDrag(const Pointer& pointer) override { Hear("drag", pointer); }
    void OnEndDrag(const Pointer& pointer) override { Hear("end", pointer); }
    BOOST_DESCRIBE_CLASS(Dragger, (Component), (), (), ())

public:
    Vector2 firstWay{0, 0};
};
// Hears of presses on a collider through its own interface, without pointer data and independently
// of the click handlers.
class Touched : public Component, public ColliderPressHandler {
    void OnColliderPressed() override { heard.push_back("touched"); }
    void OnColliderReleased() override { heard.push_back("let go"); }
    BOOST_DESCRIBE_CLASS(Touched, (Component), (), (), ())
};
REGISTER_CLASS(Presser)
REGISTER_CLASS(Clicker)
REGISTER_CLASS(Dragger)
REGISTER_CLASS(Touched)

// A screen of the reference size, so that its pixels are those of the canvas.
class Interface : public testing::Test {
protected:
    void SetUp() override {
        // The reset must come first, since it would take away the camera, the event system and the
        // canvas made below. The list is cleared last, so that nothing from the set-up is counted.
        Game::ResetAll();
        Resources::SetFolders(Resources::ShippedFolders());
        Screen::SetSize(1080, 1920);
        NewObject("Camera")->AddComponent<Camera>()->Host()->SetPosition({0, 0, -10});
        events = NewObject("Events")->AddComponent<EventSystem>();
        canvas = NewObject("Canvas")->AddComponent<Canvas>()->Host();
        heard.clear();
    }
    void TearDown() override {
        Game::ResetAll();
        // The screen size is set apart from the reset, so it has to be put back for the tests of
        // other files.
        Screen::SetSize(720, 1280);
    }

    // Without a parent the element goes onto the canvas. The centre is counted from the middle of
    // the parent, with y upwards, as long as the anchors and the pivot are left as they are.
    Rect* Add(const char* name, Vector2 centre, Vector2 size, SceneObject* parent = nullptr) {
        auto* rect = NewObject(name, parent ? parent : canvas)->AddComponent<Rect>();
        rect->SetSize(size);
        rect->SetOffset(centre);
        return rect;
    }
    // Adds an image to the rectangle, which gives the pointer something to hit. Gives back the
    // object, since the callers go on to add handlers.
    SceneObject* Surface(const char* name, Vector2 centre, Vector2 size, SceneObject* parent = nullptr) {
        return Add(name, centre, size, parent)->Host()->AddComponent<Image>()->Host();
    }
    // Lower left corner and size, in pixels of the canvas from its lower left corner.
    Area OnCanvas(const Rect* rect) {
        // Corner 0 is the lower left and corner 2 the upper right. Both are brought into the space
        // of the canvas, so its scale in the world drops out of the result.
        const auto corners = rect->WorldCorners();
        const Vector2 zero = canvas->Get<Rect>()->LocalArea().min;
        const Vector2 min = Vector2(canvas->PointToLocal(corners[0])) - zero;
        return {min, Vector2(canvas->PointToLocal(corners[2])) - zero - min};
    }
    void ExpectArea(const Rect* rect, Area wanted, const std::string& what) {
        const Area is = OnCanvas(rect);
        EXPECT_TRUE(glm::distance(is.min, wanted.min) < 0.05f && glm::distance(is.size, wanted.size) < 0.05f)
            << what << ": " << is.min.x << " " << is.min.y << ", " << is.size.x << " " << is.size.y;
    }
    // A simulated input is handed to the handlers by the next frame, so each of these helpers runs
    // one. A tap needs two, for its down and its up.
    void Press(Vector2 at) {
        Input::SimulatePress(at);
        Game::Frames(1);
    }
    void Move(Vector2 to) {
        Input::SimulateMove(to);
        Game::Frames(1);
    }
    void Release(Vector2 at) {
        Input::SimulateRelease(at);
        Game::Frames(1);
    }

    SceneObject* canvas = nullptr;
    EventSystem* events = nullptr;
};

TEST_F(Interface, RectanglesFollowTheirAnchors) {
    struct Case {
        const char* name;
        Vector2 anchorMin, anchorMax, pivot, offsetMin, offsetMax;
        Area expected;
    };
    // The panel is 600 by 400. An edge lies at its anchor times that size plus its offset: the
    // third case runs from 0 + 10 to 600 - 30 = 570 across, a width of 560, and from 20 to 400 -
    // 40 = 360 upwards, a height of 340. The pivots differ to show that they don't move the area.
    const Case cases[] = {
        {"in the middle", {0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {-50, -20}, {50, 20}, {{250, 180}, {100, 40}}},
        {"upper right corner", {1, 1}, {1, 1}, {1, 1}, {-110, -60}, {-10, -20}, {{490, 340}, {100, 40}}},
        {"whole, with edges", {0, 0}, {1, 1}, {0, 0.5f}, {10, 20}, {-30, -40}, {{10, 20}, {560, 340}}},
        {"along the lower edge", {0, 0}, {1, 0}, {0.5f, 0}, {0, 5}, {0, 55}, {{0, 5}, {600, 50}}},
        {"right half", {0.5f, 0}, {1, 1}, {0, 0}, {0, 0}, {0, 0}, {{300, 0}, {300, 400}}},
    };
    Rect* panel = Add("Panel", {0, 0}, {600, 400});
    const Vector2 corner = OnCanvas(panel).min;
    for (const Case& one : cases) {
        auto* rect = NewObject("Element", panel->Host())->AddComponent<Rect>();
        rect->SetPivot(one.pivot);
        rect->SetAnchorMin(one.anchorMin);
        rect->SetAnchorMax(one.anchorMax);
        rect->SetOffsetMin(one.offsetMin);
        rect->SetOffsetMax(one.offsetMax);
        ExpectArea(rect, {corner + one.expected.min, one.expected.size}, one.name);

        // A plain object below it moves along, and copies stand where their source does.
        SceneObject* thing = NewObject("Thing", rect->Host());
        // Taken before the panel moves. On this screen 128 pixels are one unit of the world, so
        // moving the panel by 128 must carry the plain object along by 1.
        const Vector3 before = thing->Position();
        SceneObject* copy = Instantiate(rect->Host(), panel->Host());
        panel->SetOffset({128, 0});
        EXPECT_NEAR(thing->Position().x, before.x + 1, 1e-3f) << one.name;
        ExpectArea(copy->Get<Rect>(), {corner + Vector2(128, 0) + one.expected.min, one.expected.size}, one.name);
        // Put back, because the next case counts from the same corner.
        panel->SetOffset({0, 0});
    }
}

TEST_F(Interface, APositionThatIsSetStays) {
    Rect* panel = Add("Panel", {0, 0}, {600, 400});
    auto* rect = Add("Element", {0, 0}, {100, 100}, panel->Host());
    rect->SetAnchor({1, 1});
    // A position in the world must win over the anchor, and must hold when the parent changes and
    // when the frames below give the layout a chance to run.
    rect->Host()->SetPosition({1, 2, -1});
    EXPECT_LT(Distance(rect->Host()->Position(), {1, 2, -1}), 1e-4f);
    rect->Host()->SetParent(canvas);
    Game::Frames(2);
    EXPECT_LT(Distance(rect->Host()->Position(), {1, 2, -1}), 1e-4f);

    // The copy gets a place of its own, not the one its anchors would give it under the new
    // parent.
    const SceneObject* copy = Instantiate(rect->Host(), Vector3(-2, 1, 0), Quaternion(1, 0, 0, 0), panel->Host());
    EXPECT_LT(Distance(copy->Position(), {-2, 1, 0}), 1e-4f);
}

TEST_F(Interface, TheCanvasFillsEveryWindow) {
    Rect* badge = Add("Badge", {0, 0}, {100, 100});
    badge->SetAnchor({1, 1});
    badge->SetPivot({1, 1});
    struct Case {
        int width, height;
        Vector2 expected;
    };
    // The smaller of the two ratios to 1080 by 1920 is the scale, and the canvas is the window
    // divided by it. For 1536 by 2048 the ratios are 1.42 and 1.07, so the canvas is 1440 by 1920:
    // it grows beyond the reference in one direction and doesn't shrink in the other.
    for (const Case one : {Case{720, 1280, {1080, 1920}}, Case{1080, 2400, {1080, 2400}},
                           Case{1536, 2048, {1440, 1920}}, Case{1920, 1080, {3413.33f, 1920}}}) {
        Screen::SetSize(one.width, one.height);
        EXPECT_LT(glm::distance(canvas->Get<Rect>()->Size(), one.expected), 0.1f) << one.width;
        // The badge sits in the upper right corner, so its own upper right corner must fall on the
        // last pixel of the window, whatever its shape.
        const Vector3 onScreen = MainCamera()->WorldToScreen(badge->WorldCorners()[2]);
        EXPECT_LT(glm::distance(Vector2(onScreen), Vector2(one.width, one.height)), 0.1f) << one.width;
    }
}

TEST_F(Interface, GroupsArrangeTheirActiveChildren) {
    Rect* row = Add("Row", {0, 0}, {600, 100});
    const Vector2 corner = OnCanvas(row).min;
    auto* group = row->Host()->AddComponent<RowGroup>();
    group->SetSpacing({10, 0});
    group->SetPadding({20, 0, 0, 0});
    group->SetAlignment(LayoutAlignment::MiddleLeft);
    Rect* a = Add("A", {0, 0}, {100, 50}, row->Host());
    Rect* b = Add("B", {0, 0}, {60, 80}, row->Host());
    Rect* c = Add("C", {0, 0}, {40, 40}, row->Host());
    // The padding of 20 comes first. Then C stands at 20 + 100 + 10 + 60 + 10 = 200, and in the
    // middle of the height of 100 at (100 - 40) / 2 = 30.
    ExpectArea(a, {corner + Vector2(20, 25), {100, 50}}, "first");
    ExpectArea(c, {corner + Vector2(200, 30), {40, 40}}, "third");
    // The padding, the three widths and two gaps: 20 + 100 + 10 + 60 + 10 + 40. The height is that
    // of the tallest child.
    EXPECT_EQ(group->PreferredSize(), Vector2(240, 80));
    // An inactive child takes up neither its width nor its gap, so C moves to 20 + 100 + 10 = 130.
    // The group has to notice this without a frame in between.
    b->Host()->SetActive(false);
    ExpectArea(c, {corner + Vector2(130, 30), {40, 40}}, "without the second");
    c->Host()->SetFirstSibling();
    ExpectArea(a, {corner + Vector2(70, 25), {100, 50}}, "reordered");

    // What flies out of a group isn't drawn back while the group stays as it is.
    a->Host()->SetPosition({1, 1, 0});
    Game::Frames(2);
    EXPECT_LT(Distance(a->Host()->Position(), {1, 1, 0}), 1e-4f);

    Rect* grid = Add("Grid", {0, 0}, {300, 300});
    auto* cells = grid->Host()->AddComponent<GridGroup>();
    cells->SetCellSize({100, 50});
    cells->SetConstraintCount(2);
    cells->SetAlignment(LayoutAlignment::UpperCentre);
    Rect* last = nullptr;
    // Keeps the third cell, the one that is left over when two fit a row. Its size of 1 by 1 is
    // replaced by the cell size.
    for (int i = 0; i < 3; i++) last = Add("Cell", {0, 0}, {1, 1}, grid->Host());
    // The second row lies under 50 pixels of the first, so it begins at 300 - 2 * 50 = 200. The
    // single cell is centred by itself: (300 - 100) / 2 = 100.
    ExpectArea(last, {OnCanvas(grid).min + Vector2(100, 200), {100, 50}}, "alone in the last row");

    // A column as high as its text, which breaks at the column's width.
    Rect* column = Add("Column", {0, 0}, {400, 10});
    // The width goes down and the height comes up: the column stretches the text to 400, the text
    // breaks at that width, and the column takes the height that results.
    column->Host()->AddComponent<ColumnGroup>()->SetStretch(true);
    column->SetFit(false, true);
    auto* text = Add("Text", {0, 0}, {10, 10}, column->Host())->Host()->AddComponent<Text>();
    text->Rect()->SetFit(false, true);
    text->SetContent("One two three four five six seven eight nine ten");
    EXPECT_GT(text->LineCount(), 1);
    EXPECT_NEAR(column->Size().y, text->PreferredSize(400).y, 0.01f);
    EXPECT_EQ(text->Rect()->Size().x, 400);
}

TEST_F(Interface, TextsFitAndAreTyped) {
    auto* text = Add("Text", {0, 0}, {200, 60})->Host()->AddComponent<Text>();
    text->SetContent("<color=#FF0000FF>Welcome</color> to the hotel");
    text->SetFontSize(60);
    // The tags aren't counted: "Welcome to the hotel" has 20 characters.
    EXPECT_EQ(text->CharacterCount(), 20);
    const int lines = text->LineCount();
    text->SetVisibleCharacters(3);
    // Lines are broken for the whole text, not for the part that shows. Otherwise words would jump
    // to another line while they are being typed out.
    EXPECT_EQ(text->LineCount(), lines);

    // The best fit looks for a size that fits the box, from 1 up to the size that was set. In the
    // large box below it stops at 60 and doesn't grow to fill the space.
    text->SetBestFit(true);
    const float fitted = text->FittedFontSize();
    EXPECT_LT(fitted, 60);
    EXPECT_GE(fitted, 1);
    text->Rect()->SetSize({2000, 200});
    EXPECT_EQ(text->FittedFontSize(), 60);
}

TEST_F(Interface, TheTopmostTargetDecidesWhoHears) {
    SceneObject* back = Surface("Back", {0, 0}, {800, 800});
    back->AddComponent<Presser>();
    back->AddComponent<Clicker>();
    // Made after the back and on the same canvas, so it is drawn over it and is hit first.
    SceneObject* panel = Surface("Panel", {0, 0}, {400, 400});
    panel->AddComponent<Presser>();
    panel->AddComponent<Clicker>();
    SceneObject* icon = Surface("Icon", {0, 0}, {100, 100}, panel);
    const Vector2 middle{540, 960};

    Input::SimulateTap(middle);  // the icon has no handlers, so its panel hears
    Game::Frames(2);
    EXPECT_EQ(Heard(), "Panel.down Panel.up Panel.click");

    Press(middle);
    Release(middle + Vector2(300, 0));  // the up goes to what was pressed, and there is no click
    EXPECT_EQ(Heard(), "Panel.down Panel.up");

    icon->AddComponent<Presser>();  // it takes the press from its panel, so that has no click either
    Input::SimulateTap(middle);
    Game::Frames(2);
    EXPECT_EQ(Heard(), "Icon.down Icon.up");

    panel->SetActive(false);
    // With the panel gone the back is hit. Its click handler is disabled and must stay silent,
    // while the one for presses beside it goes on hearing.
    back->Get<Clicker>()->SetEnabled(false);
    Input::SimulateTap(middle);
    Game::Frames(2);
    EXPECT_EQ(Heard(), "Back.down Back.up");

    panel->SetActive(true);
    back->SetLocalPosition({0, 0, -1});  // a step towards the player brings it to the front
    Input::SimulateTap(middle);
    Game::Frames(2);
    EXPECT_EQ(Heard(), "Back.down Back.up");

    // Without an event system the input still knows that the pointer is down, but nobody is told.
    events->SetEnabled(false);
    EXPECT_EQ(EventSystem::Current(), nullptr);
    Press(middle);
    EXPECT_TRUE(Input::PointerPressed());
    Release(middle);
    EXPECT_EQ(Heard(), "");
}

TEST_F(Interface, DragsBeginBeyondTheThreshold) {
    SceneObject* surface = Surface("Board", {0, 0}, {1000, 1000});
    auto* dragger = surface->AddComponent<Dragger>();
    surface->AddComponent<Clicker>();
    // 12 across and 3 up is a way of about 12.4, below the threshold of 20. With 24 and 5 it is
    // about 24.5, and the drag begins.
    events->SetDragThreshold(20);
    const Vector2 start{540, 960};

    Press(start);
    Move(start + Vector2(0, 3));
    Move(start + Vector2(12, 3));
    EXPECT_EQ(Heard(), "");
    Move(start + Vector2(24, 5));
    EXPECT_EQ(dragger->firstWay, Vector2(24, 5));  // all the way since the press: the swipe goes right
    // From here on the delta is counted from the last move, 30 - 24 = 6, and no longer from the
    // press.
    Move(start + Vector2(30, 5));
    EXPECT_EQ(dragger->last->delta, Vector2(6, 0));
    EXPECT_TRUE(dragger->last->dragging);
    Release(start + Vector2(30, 5));
    // A drag doesn't prevent the click if the release is on the object that was pressed. The click
    // comes before the end of the drag.
    EXPECT_EQ(Heard(), "Board.begin Board.drag Board.drag Board.click Board.end");
    EXPECT_EQ(dragger->last->pressPosition, start);  // readable after the release

    Press(start);
    Release(start + Vector2(10, 0));
    EXPECT_EQ(Heard(), "Board.click");

    // Handlers can also be called directly, without input or a frame. The object has no handler
    // for presses, so the question below is answered with false.
    Deliver<PointerClickHandler>(surface, std::make_shared<PointerData>());
    EXPECT_EQ(Heard(), "Board.click");
    EXPECT_FALSE(Handles<PointerDownHandler>(surface));
}

TEST_F(Interface, TheWheelDragsTwoFingersFromItsFirstNotchAndNeverClicks) {
    SceneObject* map = Surface("Map", {0, 0}, {1080, 1920});
    map->AddComponent<Dragger>();
    map->AddComponent<Clicker>();
    SceneObject* button = Surface("Button", {-150, 0}, {250, 250});
    button->AddComponent<Presser>();
    button->AddComponent<Clicker>();
    Input::SetMultiTouch(true);
    // The distance between the two fingers that the wheel stands for. With fewer than two touches
    // the access throws, so the test fails instead of reading past the end.
    const auto span = [] { return glm::distance(Input::Touches().at(0).position, Input::Touches().at(1).position); };

    // One notch puts down two fingers that are already dragging in the first frame, so the lines
    // come in pairs. It isn't reported as a press of the pointer.
    Input::SimulateWheel({540, 960}, 1);
    Game::Frames(1);
    EXPECT_EQ(Heard(), "Map.begin Map.begin Map.drag Map.drag");
    EXPECT_FALSE(Input::PointerPressed());
    const float first = span();
    // The fingers go on moving apart for some frames after the notch. Once they are done they lift
    // by themselves, and the map, which does have a click handler, hears no click.
    Game::Frames(5);
    EXPECT_GT(span(), first);
    Game::Frames(20);
    EXPECT_TRUE(Heard().ends_with("Map.drag Map.end Map.end"));
    EXPECT_TRUE(Input::Touches().empty());

    Input::SimulateWheel({540, 960}, -1);
    Game::Frames(1);
    // Drops the begin and the drags of this second gesture, which is still going on.
    Heard();
    // The button reaches from 265 to 515 across, so 400 is on it, while the wheel at 540 was on
    // the map. The gesture has to end before the button hears of the press.
    Press({400, 960});
    Release({400, 960});
    EXPECT_EQ(Heard(), "Map.end Map.end Button.down Button.up Button.click") << "a true press takes over";
}

TEST_F(Interface, TheGyroscopeIsHeardOnceItIsOn) {
    // Sent while the gyroscope is off. The rate reads as zero until it is enabled, and then the
    // same value shows without being sent again.
    Input::SimulateGyroscope({1, 2, 3});
    EXPECT_EQ(Input::GyroscopeRate(), Zero);
    Input::EnableGyroscope();
    EXPECT_EQ(Input::GyroscopeRate(), Vector3(1, 2, 3));
}

TEST_F(Interface, CollidersArePressedToo) {
    SceneObject* thing = NewObject("Thing");
    thing->AddComponent<BoxCollider>();
    thing->AddComponent<Touched>();
    thing->AddComponent<Clicker>();
    thing->SetPosition({0, 0, 5});
    SceneObject* post = NewObject("Post");
    post->AddComponent<Capsule>();
    post->AddComponent<Clicker>();
    post->SetPosition({2, 0, 1});
    const Vector2 middle{540, 960};
    Input::SimulateTap(middle);
    Game::Frames(2);
    // The collider hears of the press and of the release, and the click falls between the two.
    EXPECT_EQ(Heard(), "touched Thing.click let go");
    // One unit is 128 pixels, so the post at x = 2 stands 256 to the right. Both taps are 50
    // beside its axis, but only the lower one meets the capsule, which narrows towards its end.
    Input::SimulateTap(middle + Vector2(256 + 50, 90));
    Input::SimulateTap(middle + Vector2(256 + 50, 120));  // beside the round end
    Game::Frames(2);
    EXPECT_EQ(Heard(), "Post.click");

    // An image in front takes the click away from the object behind it, but the press handler of
    // the collider is still called.
    Surface("Cover", {0, 0}, {100, 100})->AddComponent<Clicker>();
    Input::SimulateTap(middle);
    Game::Frames(2);
    EXPECT_EQ(Heard(), "touched Cover.click let go");
}

TEST_F(Interface, ButtonsHeedTheGroupsAboveThem) {
    SceneObject* panel = Surface("Panel", {0, 0}, {400, 400});
    auto* group = panel->AddComponent<CanvasGroup>();
    SceneObject* object = Surface("Button", {0, 0}, {200, 100}, panel);
    auto* button = object->AddComponent<Button>();
    int clicks = 0;
    button->OnClick.Add(button, [&] { clicks++; });
    const Vector2 middle{540, 960};
    const auto tap = [&] {
        Input::SimulateTap(middle);
        Game::Frames(2);
        // Gives the number of clicks and sets it back to zero, so each call counts its own tap.
        return std::exchange(clicks, 0);
    };
    EXPECT_EQ(tap(), 1);
    group->SetInteractable(false);
    // The button is usable only if both it and the group above it allow it. The steps below switch
    // off one at a time to show that either is enough to silence it.
    EXPECT_FALSE(button->Interactable());
    EXPECT_EQ(tap(), 0);
    group->SetInteractable(true);
    button->SetInteractable(false);
    EXPECT_EQ(tap(), 0);
    button->SetInteractable(true);
    EXPECT_EQ(tap(), 1);

    // A binding read from JSON calls the named operation on its target. The function given here
    // answers every reference with the first button, so pressing the other one adds to the same
    // count at once, without a frame.
    auto* other = Surface("Other", {0, 800}, {100, 100})->AddComponent<Button>();
    Populate(*other, ParseJson(R"({"bindings": [{"target": "button", "operation": "Press"}]})"),
             {.reference = [&](const std::string&, const ClassInfo&) { return object; }});
    other->Press();
    EXPECT_EQ(clicks, 1);
}

TEST_F(Interface, ATouchIsHeardOnce) {
    Surface("Board", {0, 0}, {1000, 1000})->AddComponent<Presser>();
    // Fingers report their place as a share of the window, with y downwards. 0.25 of 1920 is 480
    // from the top, which is 1440 from the bottom, where the input counts from.
    const auto touch = [](Uint32 type, float x, float y) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = 77;
        event.tfinger.x = x;
        event.tfinger.y = y;
        Input::OnWindowEvent(event);
    };
    // The mouse reports whole pixels from the top. SDL also sends mouse events for a touch, marked
    // by a device number of their own, so the number is passed in to tell the two kinds apart.
    const auto mouse = [](Uint32 type, Uint32 which, int x, int y) {
        SDL_Event event{};
        event.type = type;
        event.button.which = which;
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = x;
        event.button.y = y;
        Input::OnWindowEvent(event);
    };
    touch(SDL_FINGERDOWN, 0.5f, 0.25f);
    // The echo of the finger as a mouse. If it counted, there would be two touches and the board
    // would hear everything twice.
    mouse(SDL_MOUSEBUTTONDOWN, SDL_TOUCH_MOUSEID, 540, 480);
    Game::Frames(1);
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].position, Vector2(540, 1440));
    touch(SDL_FINGERUP, 0.5f, 0.25f);
    mouse(SDL_MOUSEBUTTONUP, SDL_TOUCH_MOUSEID, 540, 480);
    Game::Frames(1);
    EXPECT_EQ(Heard(), "Board.down Board.up");

    mouse(SDL_MOUSEBUTTONDOWN, 0, 540, 480);
    Game::Frames(1);
    EXPECT_EQ(Input::PointerPosition(), Vector2(540, 1440));
    mouse(SDL_MOUSEBUTTONUP, 0, 540, 480);
    Game::Frames(1);
    EXPECT_EQ(Heard(), "Board.down Board.up");

    mouse(SDL_MOUSEBUTTONDOWN, 0, 540, 480);
    Game::Frames(1);
    // The release that belongs to this press may go to another window, so losing the focus has to
    // end the press. Otherwise the pointer would stay down.
    Input::OnWindowEvent({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}});
    Game::Frames(1);
    EXPECT_EQ(Heard(), "Board.down Board.up") << "a window that has gone away never hears of the release";
}

TEST_F(Interface, KeysFingersAndLines) {
    Input::SimulateKey(Key::Escape);
    Game::Frames(1);
    EXPECT_TRUE(Input::BackPressed());
    EXPECT_TRUE(Input::KeyHeld(Key::Escape)) << "also when it is let go within the frame";
    Game::Frames(1);
    EXPECT_FALSE(Input::BackPressed());
    EXPECT_FALSE(Input::KeyHeld(Key::Escape));

    Input::SimulatePress({10, 10}, 0);
    Input::SimulatePress({20, 20}, 1);
    Game::Frames(1);
    EXPECT_EQ(Input::Touches().size(), 1u);  // only one finger counts until more are wanted
    Input::SetMultiTouch(true);
    // Pressed again because the earlier press of this finger was dropped, not kept for the time
    // when more fingers are allowed.
    Input::SimulatePress({20, 20}, 1);
    Game::Frames(1);
    ASSERT_EQ(Input::Touches().size(), 2u);
    EXPECT_EQ(Input::Touches()[1].fingerId, 1);

    auto* line = Add("Name", {0, 0}, {100, 100})->Host()->AddComponent<TextInput>();
    line->SetCharacterLimit(5);
    // No line is active yet, so this text must be lost and not turn up once the line is activated.
    Input::SimulateText("unheard");
    Game::Frames(1);
    line->Activate();
    Input::SimulateText("Élodie");
    Game::Frames(1);
    // The limit counts characters, not bytes: É takes two bytes in UTF-8, yet five letters remain.
    EXPECT_EQ(line->Content(), "Élodi");
    line->Erase();
    // Enter ends the typing and adds nothing to the content.
    Input::SimulateKey(Key::Enter);
    Game::Frames(1);
    EXPECT_EQ(line->Content(), "Élod");
    EXPECT_FALSE(line->IsActive());
}

}  // namespace
}  // namespace Engine
