#include "engine/debug/OptionPanel.h"

#include <map>
#include <set>

#include "engine/Game.h"
#include "engine/debug/DebugUI.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Window.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "engine/system/Device.h"
#include "engine/system/Format.h"

namespace Engine {

// Draws the panel, or while it is closed its tab and the pinned options.
class OptionPanelView : public Component, public DebugDrawer {
public:
    void OnDebugDraw() override;

    BOOST_DESCRIBE_CLASS(OptionPanelView, (Component), (), (), ())
};

// Hears the key. Without a window it lets the view sleep until the panel is first opened: bots pay nothing for it.
class OptionPanelSwitch : public Component {
public:
    void OnUpdate() override;

    BOOST_DESCRIBE_CLASS(OptionPanelSwitch, (Component), (), (), ())
};

}  // namespace Engine

REGISTER_CLASS(Engine::OptionPanelView)
REGISTER_CLASS(Engine::OptionPanelSwitch)

namespace Engine {
namespace {

// An option with the value that was last read of it.
struct Line {
    DebugOption option;
    std::optional<DebugOption::Value> value;  // none while it is stale
};

// The lines of one container.
struct Page : Object {
    Ref<OptionContainer> container;
    std::shared_ptr<OptionContainer> kept;
    std::vector<Line> lines;

    void MarkStale(OptionContainer*, const std::string& name) {
        for (Line& line : lines) {
            if (line.option.name == name) line.value.reset();
        }
    }
};

struct Panel {
    std::vector<std::shared_ptr<Page>> pages;
    std::set<std::string> pinned;
    Ref<OptionPanelView> view;
    bool open = false;
    bool wasOpened = false;
};

Panel& ThePanel() {
    static auto* panel = new Panel;
    return *panel;
}

const Game::Reset forgetsPanel([] { ThePanel() = Panel(); });

template <class Number>
bool EditNumber(const std::string& name, Number& number, Number step,
                std::optional<Number> (*parse)(std::string_view)) {
    const Number before = number;
    DebugUI::Row([&] {
        const Vector2 key{DebugUI::LineHeight() * 2, 0};
        const auto add = [&](double change) {
            using Limits = std::numeric_limits<Number>;
            const double sum = std::round((number + change) * 1000) / 1000;
            number = Number(std::clamp<double>(sum, Limits::lowest(), Limits::max()));
        };
        if (DebugUI::Button("-", key)) add(-step);
        if (DebugUI::Button("+", key)) add(step);
        std::string text = ToText(number);
        if (DebugUI::TextField(name, text)) number = parse(text).value_or(number);
    });
    return number != before;
}

bool Edit(const DebugOption& option, DebugOption::Value& value) {
    using enum DebugOption::Kind;
    switch (option.kind) {
        case Switch:
            return DebugUI::Toggle(ToText(std::get<bool>(value)), std::get<bool>(value));
        case Whole:
            return EditNumber(option.name, std::get<int>(value), 1, ParseInt);
        case Real:
            return EditNumber(option.name, std::get<float>(value), 0.1f, ParseFloat);
        case Text:
            return DebugUI::TextField(option.name, std::get<std::string>(value));
        case Choice: {
            int index = int(std::ranges::find(option.choices, std::get<std::string>(value)) - option.choices.begin());
            if (!DebugUI::SelectionGrid(index, option.choices, 3)) return false;
            value = option.choices[index];
            return true;
        }
        case Action:
            break;
    }
    return false;
}

void DrawValue(Line& line) {
    const DebugOption& option = line.option;
    if (option.kind == DebugOption::Kind::Action) {
        if (DebugUI::Button(option.name)) option.action();
        return;
    }
    if (!line.value) line.value = option.get();
    DebugOption::Value value = *line.value;
    if (!option.set) return DebugUI::Box(std::visit([](const auto& one) { return ToText(one); }, value));
    if (!Edit(option, value)) return;
    line.value.reset();
    option.set(value);
}

void Draw(Line& line) {
    const std::string& name = line.option.name;
    const auto pin = [&] {
        bool pinned = ThePanel().pinned.contains(name);
        if (DebugUI::Toggle(name, pinned)) OptionPanel::Pin(name, pinned);
    };
    DebugUI::Columns({pin, [&] { DrawValue(line); }});
}

}  // namespace

void OptionPanelSwitch::OnUpdate() {
    Panel& panel = ThePanel();
    if (Input::KeyPressed(Key::F1)) OptionPanel::SetOpen(!panel.open);
    panel.view->SetEnabled(panel.wasOpened || Window::IsOpen());
}

void OptionPanelView::OnDebugDraw() {
    Panel& panel = ThePanel();
    const auto pages = panel.pages;  // an option may add or remove containers
    std::map<std::string, std::vector<Line*>> categories;
    for (const auto& page : pages) {
        if (!page->container) continue;
        for (Line& line : page->lines) {
            if (panel.open || panel.pinned.contains(line.option.name))
                categories[line.option.category].push_back(&line);
        }
    }

    const Vector2 screen = Screen::Size();
    const float unit = DebugUI::LineHeight();
    if (!panel.open) {
        const Area tab{{screen.x - unit * 1.6f, screen.y * 0.22f}, {unit * 1.6f, unit * 2.4f}};
        if (DebugUI::Button(tab, "F1")) OptionPanel::SetOpen(true);
        if (categories.empty()) return;
    }
    const float width = std::min(unit * 30, screen.x);
    const Area area{{screen.x - width, 0}, {width, panel.open ? screen.y : screen.y * 0.22f}};
    DebugUI::ScrollArea("Options", area, [&, open = panel.open] {
        if (open && DebugUI::Button("Close", {0, unit * 2.4f})) OptionPanel::SetOpen(false);
        if (open) DebugUI::Label("Ticked options stay on the screen. Enter ends an edit.");
        for (const auto& [category, lines] : categories) {
            if (open) DebugUI::Box(category, {.anchor = DebugUI::TextStyle::Anchor::UpperLeft, .bold = true});
            for (Line* line : lines) Draw(*line);
        }
    });
}

namespace OptionPanel {

void Start() {
    if (!IsDebugBuild() || ThePanel().view) return;
    SceneObject* object = NewObject("OptionPanel");
    KeepAcrossScenes(object);
    ThePanel().view = object->AddComponent<OptionPanelView>();
    object->AddComponent<OptionPanelSwitch>();
}

bool IsOpen() {
    return ThePanel().open;
}

void SetOpen(bool open) {
    ThePanel().open = open;
    ThePanel().wasOpened |= open;
    for (const auto& page : ThePanel().pages) {
        for (Line& line : page->lines) line.value.reset();
    }
}

void Add(OptionContainer* container) {
    Remove(container);
    auto page = std::make_shared<Page>();
    page->container = container;
    for (DebugOption& option : container->Options()) page->lines.push_back({std::move(option)});
    container->PropertyChanged.Add(page.get(), &Page::MarkStale);
    ThePanel().pages.push_back(std::move(page));
}

void Add(std::shared_ptr<OptionContainer> container) {
    Add(container.get());
    ThePanel().pages.back()->kept = std::move(container);
}

void Remove(OptionContainer* container) {
    std::erase_if(ThePanel().pages, [&](const auto& page) { return !page->container || page->container == container; });
}

std::vector<OptionContainer*> Containers() {
    std::vector<OptionContainer*> containers;
    for (const auto& page : ThePanel().pages) {
        if (page->container) containers.push_back(page->container);
    }
    return containers;
}

void Pin(const std::string& name, bool pinned) {
    if (pinned) {
        ThePanel().pinned.insert(name);
    } else {
        ThePanel().pinned.erase(name);
    }
}

}  // namespace OptionPanel
}  // namespace Engine
