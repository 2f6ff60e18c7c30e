#include "flow/dialogs/DialogManager.h"

#include <algorithm>

#include "engine/Time.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/Camera.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "flow/dialogs/DialogManagerSelector.h"
#include "flow/dialogs/DialogPortrait.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/PellwynTools.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(DialogBG)
REGISTER_CLASS(DialogManager)
REGISTER_CLASS(DialogManager::CharacterInfo, .As("DialogManager+CharacterInfo"))
REGISTER_CLASS(DialogManager::BallonAndText, .As("DialogManager+BallonAndText"))

namespace {

constexpr const char* DialogIn = "DialogIn";

constexpr float BarsAway = 50;
constexpr Engine::Vector3 PortraitAway{-350, 0, 0};  // the places on the right are mirrored
constexpr Engine::Colour ListenerColour{0.88f, 0.88f, 0.88f, 1};

constexpr float TimeToHide = 0.2f;
constexpr float TimeToFade = 0.3f;
constexpr float TimeToSwap = 1;

Engine::Ref<DialogManager> instance;

Engine::Image* FaceIn(const Engine::SceneObject* holder) {
    return holder->GetInChildren<Engine::Image>();
}

}  // namespace

DialogManager* DialogManager::Instance() {
    if (instance) return instance;
    const auto all = PellwynTools::FindObjectsOfTypeInScene<DialogManager>();
    if (all.empty()) {
        Engine::Log::Error("DialogManager not found in scene");
        return nullptr;
    }
    instance = all.front();
    return instance;
}

void DialogManager::OnCreate() {
    selector->onClick.Add(this, &DialogManager::OnSelectorClicked);
    selector->OnSelectorAdjusted.Add(this, &DialogManager::Selector_OnSelectorAdjusted);
    bg->onPointerDown = {this, &DialogManager::OnBackgroundTapped};
}

void DialogManager::Setup(const Speakers& cast, const Expressions& expressions, DialogSpeaker* firstSpeaker,
                          Engine::Action onComplete) {
    std::ranges::copy(cast, speakers.begin());
    currentSpeaker = nullptr;
    hasPhrase = false;
    Host()->SetActive(true);
    SetEnabled(false);
    for (const BallonAndText& one : balloons) one.balloon->Host()->SetActive(false);
    selector->SetTarget(nullptr);
    HideTapToContinue();
    skipButton->SetActive(false);

    const bool hasSpeakers = cast != Speakers{};
    topBar->SetActive(hasSpeakers);
    bottomBar->SetActive(hasSpeakers);
    if (!hasSpeakers) {
        Engine::Fade(tutorialShade, 1, TimeToFade);
        MonoBehaviorExtensions::DoOnNextFrame(this, [this, onComplete] { Ready(TutorialBalloon, onComplete); });
        return;
    }
    topBar->SetLocalPosition({0, BarsAway, 0});
    bottomBar->SetLocalPosition({0, -BarsAway, 0});
    SlideBars(0).OnComplete([this, expressions, first = SlotOf(firstSpeaker), onComplete] {
        for (int slot = 0; slot < Slots; slot++) PlacePortrait(slot, expressions[slot], slot == first);
        Ready(ConversationBalloon, onComplete);
    });
}

Engine::Tween DialogManager::SlideBars(float distance) {
    Engine::MoveLocalY(topBar, distance, barsTime).SetEase(barsCurve);
    return Engine::MoveLocalY(bottomBar, -distance, barsTime).SetEase(barsCurve);
}

void DialogManager::PlacePortrait(int slot, const ExpressionIdentifier* expression, bool isFirst) {
    CharacterInfo& info = charactersInfo[slot];
    Engine::SceneObject* holder = info.cachedPivot = characterPivots[slot]->Child(0);
    info.expressionId = expression;
    info.dialogComponents->SetActive(false);
    Engine::KillAll(holder);
    holder->SetLocalPosition(PortraitAway);
    holder->SetLocalScale(isFirst ? speakerScale : listenerScale);
    Engine::MoveLocal(holder, Engine::Zero, charInOutTime)
        .SetEase(charInOutCurve)
        .SetDelay(isFirst ? 0 : charAppearingDelay);

    DialogSpeaker* speaker = speakers[slot];
    if (!speaker) return;
    speaker->ShowPortrait(expression, holder);
    speaker->TakeExpression(expression);
    const std::string name = speaker->SpeakerName();
    info.characterTextName->SetContent(name);
    info.characterBoxName->SetColour(speaker->SpeakerColour());
    info.characterBoxName->Host()->Parent()->SetActive(!name.empty());
}

void DialogManager::Ready(Balloon chosen, const Engine::Action& onComplete) {
    SetEnabled(true);
    balloon = balloons[chosen].balloon;
    text = balloons[chosen].text;
    balloon->Host()->SetActive(true);
    onComplete();
}

bool DialogManager::IsConversation() const {
    return balloon == balloons[ConversationBalloon].balloon;
}

int DialogManager::SlotOf(const DialogSpeaker* speaker) const {
    for (int slot = 0; speaker && slot < Slots; slot++) {
        if (speakers[slot] == speaker) return slot;
    }
    return -1;
}

void DialogManager::ShowPhrase(const std::string& phrase, Engine::SceneObject* target, DialogSpeaker* speaker,
                               bool skippable, Engine::Callback<bool> whenRead) {
    onDone = std::move(whenRead);
    hasPhrase = true;
    text->SetContent(phrase);
    text->SetVisibleCharacters(0);
    selector->SetTarget(target);
    skipButton->SetActive(skippable);
    HideTapToContinue();
    for (int slot = 0; slot < Slots; slot++) charactersInfo[slot].dialogComponents->SetActive(slot == SlotOf(speaker));

    currentChar = -textStartDelay;
    if (!speaker || currentSpeaker != speaker) {
        MonoBehaviorExtensions::DoAfterAnimation(this, balloon, DialogIn);
        if (const Engine::ClipState* clip = balloon->State(DialogIn)) currentChar -= clip->Length();
    }
    currentSpeaker = speaker;
    if (speaker) SoundManager::Play(Engine::Format("UI/UiCharacterForeground{0}", speaker->SpeakerId()));
    // Only now: starting the clip has stopped all routines.
    if (IsConversation()) MonoBehaviorExtensions::DoOnNextFrame(this, [this] { ArrangePortraits(); });
}

void DialogManager::ArrangePortraits() {
    const int speaking = SlotOf(currentSpeaker);
    const Engine::SceneObject* place = speaking >= 0 ? charactersInfo[speaking].cachedPivot->Parent() : nullptr;
    if (characterPivots[1] == place) SwapCharacters(0, 1);
    if (characterPivots[2] == place) SwapCharacters(2, 3);

    for (int slot = 0; slot < Slots; slot++) {
        Engine::SceneObject* holder = charactersInfo[slot].cachedPivot;
        Engine::Image* face = FaceIn(holder);
        if (!face) continue;
        Engine::ColourTo(face, slot == speaking ? Engine::Colour{} : ListenerColour, TimeToFade);
        Engine::ScaleTo(holder, slot == speaking ? speakerScale : listenerScale, charInOutTime).SetEase(charInOutCurve);
    }
}

void DialogManager::SwapCharacters(int char0, int char1) {
    const auto send = [](Engine::SceneObject* holder, Engine::SceneObject* place) {
        const Engine::Vector3 position = holder->Position();
        Engine::KillAll(holder);
        holder->SetParent(place, false);
        holder->SetPosition(position);
        Engine::MoveLocal(holder, Engine::Zero, TimeToSwap).SetEase(Engine::Ease::OutQuart);
    };
    Engine::SceneObject* first = characterPivots[char0]->Child(0);
    send(characterPivots[char1]->Child(0), characterPivots[char0]);
    send(first, characterPivots[char1]);
}

// The old face fades on top of the new one, so that nobody is ever seen through.
void DialogManager::ChangeExpression(DialogSpeaker* character, const ExpressionIdentifier* expressionId) {
    const int slot = SlotOf(character);
    if (slot < 0) return;
    CharacterInfo& info = charactersInfo[slot];
    Engine::SceneObject* holder = info.cachedPivot;
    if (!holder || info.expressionId == expressionId) return;
    info.expressionId = expressionId;
    character->TakeExpression(expressionId);

    Engine::SceneObject* old = holder->ChildCount() > 0 ? holder->Child(0) : nullptr;
    Engine::SceneObject* fresh = character->ShowPortrait(expressionId, holder);
    if (!old || !fresh) return;
    if (Engine::Image* face = FaceIn(old)) {
        if (Engine::Image* next = FaceIn(fresh)) next->SetColour(face->Colour());
        Engine::KillAll(face);
        Engine::Fade(face, 0, TimeToFade);
    }
    old->SetParent(fresh, false);
    Engine::Destroy(old, TimeToFade);
}

bool DialogManager::DoneWriting() const {
    return hasPhrase && currentChar >= float(text->CharacterCount());
}

void DialogManager::OnUpdate() {
    if (!hasPhrase || DoneWriting()) return;
    currentChar += Engine::Time::Delta() * (currentChar < 0 ? 1 : textSpeed);
    text->SetVisibleCharacters(std::max(0, int(currentChar)));
    LetTalk(currentChar >= 0);
    if (DoneWriting()) OnTextFinished();
}

void DialogManager::LetTalk(bool talks) const {
    const int speaking = SlotOf(currentSpeaker);
    for (int slot = 0; slot < Slots; slot++) {
        const Engine::SceneObject* holder = charactersInfo[slot].cachedPivot;
        auto* portrait = holder ? holder->GetInChildren<DialogPortrait>() : nullptr;
        if (portrait) portrait->SetTalking(talks && slot == speaking);
    }
}

void DialogManager::OnTextFinished() {
    text->SetVisibleCharacters(-1);
    LetTalk(false);
    OnPhraseTextEnded();
    // A tap anywhere leads on only when there is nothing to be tapped.
    if (skipButton->ActiveSelf() || selector->Target()) return;
    revealTapToContinue =
        MonoBehaviorExtensions::DoAfterSeconds(this, tapToContinueDelay, [this] { tapToContinue->SetActive(true); });
}

void DialogManager::HideTapToContinue() {
    revealTapToContinue.Stop();
    tapToContinue->SetActive(false);
}

void DialogManager::Finish(bool skipped) {
    HideTapToContinue();
    const auto pending = std::exchange(onDone, {});
    if (pending) OnPhraseDisplayed(skipped);
    pending(skipped);
}

void DialogManager::OnBackgroundTapped() {
    if (!hasPhrase || selector->Target()) return;
    if (DoneWriting()) return Finish(false);
    currentChar = float(text->CharacterCount());
    OnTextFinished();
}

void DialogManager::OnSelectorClicked(const Engine::Pointer& pointer) {
    if (!DoneWriting()) return;
    SendOnPointerUpFirstChild(selector->Target(), pointer);
    selector->Host()->SetActive(false);
    Finish(false);
}

bool DialogManager::SendOnPointerUpFirstChild(Engine::SceneObject* object, const Engine::Pointer& pointer) {
    if (!object) return false;
    if (Engine::Deliver<Engine::PointerUpHandler>(object, pointer)) return true;
    return std::ranges::any_of(std::vector(object->Children()),
                               [&](Engine::SceneObject* child) { return SendOnPointerUpFirstChild(child, pointer); });
}

// The arrow stands above what lies in the lower half of the screen, and below the rest.
void DialogManager::Selector_OnSelectorAdjusted() {
    Engine::SceneObject* arrow = selector->tutorialArrow;
    if (!arrow || !selector->Host()->ActiveInHierarchy()) return;
    const auto* canvas = GetInParents<Engine::Canvas>();
    const Engine::Camera* cam = canvas ? canvas->RootCanvas().Camera() : nullptr;
    if (!cam) return;
    const Engine::Vector3 zone = selector->Host()->Position();
    const Engine::Vector2 size = selector->SelectableZone()->Size() * Engine::Vector2(arrow->Scale());
    const bool isLow = cam->WorldToViewport(zone).y < 0.5f;
    arrow->SetPosition(zone + Engine::Vector3(size.x / 2, isLow ? size.y : 0, 0));
    arrow->SetEuler({0, 0, isLow ? 0.0f : 180.0f});
}

void DialogManager::SetTutorialPosition(Engine::Vector2 position, bool showArrow) {
    Engine::SceneObject* place = balloons[TutorialBalloon].balloon->Host();
    place->SetLocalPosition({position.x, position.y, place->LocalPosition().z});
    if (selector->tutorialArrow) selector->tutorialArrow->SetActive(showArrow);
}

void DialogManager::Hide(Engine::Action whenHidden) {
    Engine::StopAllRoutines(this);
    hasPhrase = false;
    selector->SetTarget(nullptr);
    HideTapToContinue();
    Engine::Fade(tutorialShade, 0, TimeToFade);
    if (IsConversation()) {
        LetTalk(false);
        for (DialogSpeaker* speaker : speakers) {
            if (speaker) speaker->CalmDown();
        }
        for (const CharacterInfo& info : charactersInfo) {
            Engine::KillAll(info.cachedPivot);
            Engine::MoveLocal(info.cachedPivot, PortraitAway, charInOutTime).SetEase(Engine::Ease::InQuad);
            info.dialogComponents->SetActive(false);
        }
    }
    MonoBehaviorExtensions::DoAfterSeconds(this, TimeToHide, [this, whenHidden] {
        MonoBehaviorExtensions::DoAfterAnimation(this, balloon, DialogIn, -1, [this, whenHidden] {
            skipButton->SetActive(false);  // not before: a mini-game's own lies behind it, half below the bar
            if (!IsConversation()) return Close(whenHidden);
            SlideBars(BarsAway).OnComplete([this, whenHidden] { Close(whenHidden); });
        });
    });
}

void DialogManager::Close(const Engine::Action& whenHidden) {
    for (const Engine::SceneObject* place : characterPivots) {
        const Engine::SceneObject* holder = place->Child(0);
        if (holder->ChildCount() > 0) Engine::DestroyNow(holder->Child(0));
    }
    Host()->SetActive(false);
    whenHidden();
}
