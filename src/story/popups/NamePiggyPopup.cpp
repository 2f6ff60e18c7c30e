/*
 * Asks the player for a name and passes it to onDone. Text is filtered at each change, trimmed on
 * "ok", and replaced by the default name if nothing is left; submitting from the field takes the
 * same path as the button. Meanwhile OnUpdate watches the on-screen keyboard and moves the content
 * between two holders as it comes and goes.
 */
#include "story/popups/NamePiggyPopup.h"

#include "engine/drawing/Font.h"
#include "engine/system/Format.h"
#include "engine/system/Utf8.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextInput.h"
#include "flow/popups/PopupManager.h"
#include "services/state/LocalizationManager.h"

REGISTER_CLASS(NamePiggyPopup)

namespace {

constexpr float MoveDelay = 0.15f;
constexpr float MoveTime = 0.25f;
constexpr float DimmedAlpha = 0.6f;

std::string DefaultName() {
    return LocalizationManager::Instance()->GetText(NamePiggyPopup::DefaultPiggyNameKey);
}

// The name goes into the story's lines: each letter must be one that they can show, and none may break a line or be
// taken for a colour or a placeholder.
std::string PlainText(const std::string& typed) {
    constexpr float AnySize = 72;
    const Engine::Font* font = Engine::Font::Default();
    // Works on whole letters, since dropping single bytes of UTF-8 would tear them apart.
    std::u32string letters = Engine::FromUtf8(typed);
    std::erase_if(letters, [font](char32_t letter) {
        // A space passes without a glyph, as it has nothing to draw.
        const bool isSeen = letter == U' ' || (font->Has(letter) && font->GlyphOf(letter, AnySize));
        // "Bob<b>" becomes "Bobb".
        return !isSeen || std::u32string_view(U"<>[]{}").find(letter) != std::u32string_view::npos;
    });
    return Engine::ToUtf8(letters);
}

}  // namespace

void NamePiggyPopup::Show(Engine::Callback<const std::string&> onDone) {
    auto* popup = PopupManager::Create<NamePiggyPopup>("Map/NamePiggyPopup");
    // The caller gets a name in any case.
    if (!popup) return onDone(DefaultName());
    popup->onDone = std::move(onDone);
    PopupManager::Instance()->Show(popup);
}

void NamePiggyPopup::OnCreate() {
    inputField->Placeholder()->SetContent(DefaultName());
    inputField->Deactivate();
    // Spaces stay while typing, so a name may have two words; the outer ones go on "ok".
    inputField->OnChanged.Add(this, [this](const std::string& typed) { inputField->SetContent(PlainText(typed)); });
    inputField->OnSubmitted.Add(this, [this](const std::string&) { OnPopupPanelButtonClick("ok"); });
}

void NamePiggyPopup::AnimateIn(Engine::Action onShown) {
    const auto askForName = [this, onShown] {
        // The field is activated after the popup has come in, not during its animation.
        onShown();
        inputField->Activate();
    };
    Popup::AnimateIn({this, askForName});
}

void NamePiggyPopup::OnUpdate() {
    const bool isVisible = Engine::TextInput::KeyboardVisible();
    if (keyboardWasVisible == isVisible) return;
    keyboardWasVisible = isVisible;
    MoveContentTo(isVisible ? topPivot : centerPivot);
}

void NamePiggyPopup::MoveContentTo(Engine::Rect* holder) {
    if (content->Host()->Parent() == holder->Host()) return;
    // A move still under way must stop first, or its last step could switch the button to the
    // state of the old place.
    transitionSeq.Kill();
    // The content changes holder before it moves, so the move to zero ends at the new holder's
    // origin.
    content->Host()->SetParent(holder->Host());
    // The button is off during the move and comes back at the centre; at the top it stays dimmed,
    // and the name is submitted from the field.
    okButtonGroup->SetInteractable(false);
    const bool isCentre = holder == centerPivot;
    transitionSeq =
        Engine::StartSequence(this)
            .Interval(MoveDelay)
            .Append(Engine::MoveLocal(content->Host(), {0, 0, 0}, MoveTime).SetEase(Engine::Ease::InOutSine))
            .Join(Engine::Fade(okButtonGroup, isCentre ? 1 : DimmedAlpha, MoveTime).SetEase(Engine::Ease::InOutSine))
            .Call([group = okButtonGroup, isCentre] { group->SetInteractable(isCentre); });
}

void NamePiggyPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag != "ok") return;
    inputField->Deactivate();
    const std::string typed(Engine::Trim(inputField->Content()));
    // Both are copied into the action, so it needs nothing of the popup once that is closed.
    Close([onDone = onDone, name = typed.empty() ? DefaultName() : typed] { onDone(name); });
}
