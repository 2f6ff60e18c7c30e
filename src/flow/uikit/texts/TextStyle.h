#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Font;
}

// The game's named looks for texts, from the template "TextStyleManager".
class TextStyleManager : public Engine::Component {
public:
    // A look that texts ask for by its name.
    struct StyleDefinition {
        std::string name;
        Engine::Ref<Engine::Font> font;
        Engine::Colour textColor;
        Engine::Colour shadowColor{0, 0, 0, 0};  // clear: no shadow
        Engine::Vector2 shadowOffset{0, 0};

        BOOST_DESCRIBE_CLASS(StyleDefinition, (), (name, font, textColor, shadowColor, shadowOffset), (), ())
    };

    std::vector<StyleDefinition> textStyles;

    static TextStyleManager* Instance();
    // None when there is no such style.
    const StyleDefinition* FindStyleWithName(const std::string& name) const;
    int IndexOfStyle(const std::string& name) const;  // -1

    BOOST_DESCRIBE_CLASS(TextStyleManager, (Engine::Component), (textStyles), (), ())
};

// Gives the text on its object one of the named looks.
class TextStyle : public Engine::Component {
public:
    std::string styleName;

    void ApplyStyle();
    void OnCreate() override { ApplyStyle(); }

    BOOST_DESCRIBE_CLASS(TextStyle, (Engine::Component), (styleName), (), ())
};
