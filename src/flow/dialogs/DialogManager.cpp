#include "flow/dialogs/DialogManager.h"

#include <algorithm>

#include "engine/Time.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/Camera.h"
#include "engine/system/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "flow/dialogs/DialogManagerSelector.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/PellwynTools.h"

REGISTER_CLASS(DialogBG)
REGISTER_CLASS(DialogManager)
REGISTER_CLASS(DialogManager::BallonAndText, .As("DialogManager+BallonAndText"))

namespace {

constexpr const char* DialogIn = "DialogIn";

constexpr float TimeToHide = 0.2f;

Engine::Ref<DialogManager> instance;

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

void DialogManager::Setup(Engine::Action onComplete) {
    Host()->SetActive(true);
    SetEnabled(false);
    for (const BallonAndText& one : balloons) one.balloon->Host()->SetActive(false);
    selector->Host()->SetActive(true);
    tapToContinue->SetActive(false);
    skipButton->SetActive(false);
    MonoBehaviorExtensions::DoOnNextFrame(this, [this, onComplete] {
        SetEnabled(true);
        balloon = balloons.back().balloon;
        text = balloons.back().text;
        balloon->Host()->SetActive(true);
        onComplete();
    });
}

void DialogManager::ShowPhrase(const std::string& phrase, Engine::SceneObject* target, bool skippable,
                               Engine::Callback<bool> whenRead) {
    onDone = std::move(whenRead);
    str = phrase;
    text->SetContent(phrase);
    text->SetVisibleCharacters(0);
    selector->SetTarget(target);
    skipButton->SetActive(skippable);
    tapToContinue->SetActive(false);
    MonoBehaviorExtensions::DoAfterAnimation(this, balloon, DialogIn);
    const Engine::ClipState* clip = balloon->State(DialogIn);
    currentChar = -(textStartDelay + (clip ? clip->Length() : 0));
}

bool DialogManager::DoneWriting() const {
    return text && currentChar >= float(text->CharacterCount());
}

void DialogManager::OnUpdate() {
    if (str.empty() || DoneWriting()) return;
    currentChar += Engine::Time::Delta() * (currentChar < 0 ? 1 : textSpeed);
    text->SetVisibleCharacters(std::max(0, int(currentChar)));
    if (DoneWriting()) OnTextFinished();
}

void DialogManager::OnTextFinished() {
    text->SetVisibleCharacters(-1);
    OnPhraseTextEnded();
    // A tap anywhere leads on only when there is nothing to be tapped.
    if (skipButton->ActiveSelf() || selector->Target()) return;
    MonoBehaviorExtensions::DoAfterSeconds(this, tapToContinueDelay, [this] { tapToContinue->SetActive(true); });
}

void DialogManager::Finish(bool skipped) {
    const auto pending = std::exchange(onDone, {});
    if (pending) OnPhraseDisplayed(skipped);
    pending(skipped);
}

void DialogManager::OnBackgroundTapped() {
    if (str.empty() || selector->Target()) return;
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
    Engine::SceneObject* place = balloons.back().balloon->Host();
    place->SetLocalPosition({position.x, position.y, place->LocalPosition().z});
    if (selector->tutorialArrow) selector->tutorialArrow->SetActive(showArrow);
}

void DialogManager::Hide(Engine::Action whenHidden) {
    tapToContinue->SetActive(false);
    MonoBehaviorExtensions::DoAfterSeconds(this, TimeToHide, [this, whenHidden] {
        MonoBehaviorExtensions::DoAfterAnimation(this, balloon, DialogIn, -1, [this, whenHidden] {
            str.clear();
            Host()->SetActive(false);
            whenHidden();
        });
    });
}
