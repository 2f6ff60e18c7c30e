/*
 * Shows a question with two answers and runs the callback of the one tapped. Show fills in the
 * panel and plays its entrance, and only then stores the two callbacks. Clicks come through an
 * event shared by all buttons, to which the panel listens while enabled. An empty callback is thus
 * the sign that taps don't count yet, or no longer.
 */
#include "story/dialogs/DialogSelectOptionsPopup.h"

#include "engine/objects/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "flow/uikit/UIAnimations.h"
#include "flow/uikit/buttons/UIButtonClick.h"

REGISTER_CLASS(DialogSelectOptionsPopup, .Requires<UIAnimations>())

namespace {

void ShowFace(const DialogSpeaker& speaker, const ExpressionIdentifier* expression, Engine::SceneObject* holder) {
    // Removes the previous portrait at once, before the new one is put into the holder.
    if (holder->ChildCount() > 0) Engine::DestroyNow(holder->Child(0));
    speaker.ShowPortrait(expression, holder);
}

}  // namespace

void DialogSelectOptionsPopup::Show(const DialogSpeaker* asker, const DialogSpeaker* answerer,
                                    const std::string& question, const Answer& left, const Answer& right) {
    questionText->SetContent(question);
    leftAnswerText->SetContent(left.text);
    rightAnswerText->SetContent(right.text);
    // A null asker or answerer is allowed; the fields that belong to it are then left untouched.
    if (asker) {
        questionName->SetContent(asker->SpeakerName());
        questionBoxName->SetColour(asker->SpeakerColour());
    }
    if (answerer) {
        for (Engine::Text* name : answerNamesTexts) name->SetContent(answerer->SpeakerName());
        leftBoxName->SetColour(answerer->SpeakerColour());
        rightBoxName->SetColour(answerer->SpeakerColour());
        ShowFace(*answerer, left.expression, leftCharacterExpresion);
        ShowFace(*answerer, right.expression, rightCharacterExpresion);
    }
    Host()->SetActive(true);
    // They lie where the player has just tapped through the conversation, and count only once they can be read.
    Get<UIAnimations>()->PlayShowAnimation([this, ofLeft = left.onChosen, ofRight = right.onChosen] {
        leftAnswer = ofLeft;
        rightAnswer = ofRight;
    });
}

void DialogSelectOptionsPopup::OnEnable() {
    UIButtonClick::onAnyButtonClick.Add(this, &DialogSelectOptionsPopup::OnButtonClick);
}

void DialogSelectOptionsPopup::OnDisable() {
    UIButtonClick::onAnyButtonClick.Remove(this, &DialogSelectOptionsPopup::OnButtonClick);
}

void DialogSelectOptionsPopup::OnButtonClick(const std::string& id, UIButtonClick*) {
    if (id != "leftAnswer" && id != "rightAnswer") return;
    // Copied, because both members are emptied before the callback runs.
    const Engine::Action chosen = id == "leftAnswer" ? leftAnswer : rightAnswer;
    if (!chosen) return;
    // Clearing both makes a second tap, on either side, do nothing during the hide animation.
    leftAnswer = rightAnswer = nullptr;
    Get<UIAnimations>()->PlayHideAnimation([this, chosen] {
        // The panel is switched off before the callback, so that a follow-up question opened by it
        // isn't hidden again.
        Host()->SetActive(false);
        chosen();
    });
}
