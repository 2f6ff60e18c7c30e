/*
 * Dresses a text when its object is created: TextStyle looks its styleName up in the list of the
 * loaded TextStyleManager and copies font, colours and shadow to the text. A later change of
 * styleName shows only after another ApplyStyle.
 */
#include "flow/uikit/texts/TextStyle.h"

#include <algorithm>

#include "engine/content/Resources.h"
#include "engine/drawing/Font.h"
#include "engine/ui/Text.h"

REGISTER_CLASS(TextStyleManager)
REGISTER_CLASS(TextStyleManager::StyleDefinition, .As("TextStyleManager+StyleDefinition"))
REGISTER_CLASS(TextStyle)

TextStyleManager* TextStyleManager::Instance() {
    return Engine::Load<TextStyleManager>("TextStyleManager");
}

const TextStyleManager::StyleDefinition* TextStyleManager::FindStyleWithName(const std::string& name) const {
    const int index = IndexOfStyle(name);
    // Points into the vector, so it must not be kept across changes to textStyles.
    return index < 0 ? nullptr : &textStyles[index];
}

int TextStyleManager::IndexOfStyle(const std::string& name) const {
    // With two styles of one name the first wins.
    const auto found = std::find_if(textStyles.begin(), textStyles.end(),
                                    [&](const StyleDefinition& style) { return style.name == name; });
    return found == textStyles.end() ? -1 : int(found - textStyles.begin());
}

void TextStyle::ApplyStyle() {
    auto* text = Get<Engine::Text>();
    const TextStyleManager* manager = styleName.empty() ? nullptr : TextStyleManager::Instance();
    const auto* style = manager ? manager->FindStyleWithName(styleName) : nullptr;
    if (!text || !style) return;
    text->SetFont(style->font);
    text->SetColour(style->textColor);
    // A style without a shadow doesn't remove one the text already has.
    if (style->shadowColor.a <= 0) return;
    text->SetShadowColour(style->shadowColor);
    text->SetShadowOffset(style->shadowOffset);
}
