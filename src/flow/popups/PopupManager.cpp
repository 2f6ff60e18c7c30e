/*
 * Keeps the pile of popups and brings its top one to the front. Show pushes a popup and Done takes
 * one off; both end in UpdateFront, which sends the old front away through Hide and starts the
 * entry of the new one. Hide calls UpdateFront in turn, so the two recurse for one step during a
 * swap. Once an exit has played, OnLeft switches the popup off and destroys it if it was closed
 * for good. The sheet comes with the first popup and goes with the last.
 */
#include "flow/popups/PopupManager.h"

#include <algorithm>

#include "engine/animation/ClipPlayer.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "engine/ui/Canvas.h"
#include "flow/popups/PopupBG.h"
#include "services/GameObjectExtensions2.h"
#include "services/MonoBehaviorExtensions.h"

REGISTER_CLASS(PopupManager)

namespace {

constexpr const char* BackgroundClip = "PopupBGIn";

Engine::Ref<PopupManager> instance;

PopupManager* FindManager() {
    // Looked up once and kept; a scene without a manager is searched again on each call.
    if (!instance) instance = Engine::FindFirst<PopupManager>();
    return instance;
}

}  // namespace

PopupManager* PopupManager::Instance() {
    PopupManager* manager = FindManager();
    if (!manager) Engine::Log::Error("[PopUpManager] Manager not found");
    return manager;
}

Popup* PopupManager::Front() {
    const PopupManager* manager = FindManager();
    return manager ? manager->FrontPopup() : nullptr;
}

void PopupManager::OnDestroy() {
    // Another manager may have been found by now, and must not be forgotten when this one goes.
    if (instance == this) instance = nullptr;
}

Popup* PopupManager::CreatePopupFromName(const std::string& name) {
    if (const auto* source = Engine::LoadTemplate("Popups/" + name)) return CreatePopupFromPrefab(source);
    Engine::Log::Error("[DidaviZedera] Popup not found for key: " + name);
    return nullptr;
}

Popup* PopupManager::CreatePopupFromPrefab(const Engine::SceneObject* source) {
    PopupManager* manager = Instance();
    if (!manager) return nullptr;
    Engine::SceneObject* copy = Engine::Instantiate(source, manager->Host());
    copy->SetLocalPosition({0, 0, 0});
    copy->SetLocalScale(1);
    GameObjectExtensions2::ChangeLayerRecursively(copy, manager->Host()->Layer());
    return copy->Get<Popup>();
}

void PopupManager::Show(Popup* popup) {
    // Asked before push_back, so that only the first popup of a pile brings in the sheet.
    if (popups.empty()) ShowBackground();
    // Stays off until UpdateFront gives it its turn; the arguments set between Create and Show are
    // in place by then.
    popup->Host()->SetActive(false);
    popup->state = Popup::State::Hidden;
    popups.push_back(popup);
    UpdateFront(popup->showOverPrevious);
    SortPopups();
}

void PopupManager::Done(Popup* popup, Engine::Action onDone) {
    std::erase(popups, Engine::Ref<Popup>(popup));
    Hide(popup, std::move(onDone), true);
}

void PopupManager::Hide(Popup* popup, Engine::Action onDone, bool destroy) {
    // Set before the early return: a popup that is leaving because another one covered it is then
    // destroyed by OnLeft instead of being kept.
    if (destroy) popup->destroyAfterAnim = true;
    if (popup->state == Popup::State::AnimatingOut) {
        if (onDone) Engine::Log::Warning("\"" + popup->Name() + "\" leaves already, and doesn't answer again");
        return;
    }
    const bool wasHidden = popup->state == Popup::State::Hidden;
    // ExitTime depends on how far the entry has got, so it is read before AnimateOut starts
    // another clip.
    if (popups.empty()) HideBackground(popup->ExitTime());
    // UpdateFront brings in a new front at once only when there is none, so this has to be cleared
    // first.
    if (frontPopup == popup) frontPopup = nullptr;
    // Before the popup below comes back: a popup that is opened now takes its place at once.
    onDone();
    UpdateFront(false);
    if (wasHidden) {
        // Covered by another one, it can't play an exit, and nobody would see it.
        if (destroy) Engine::Destroy(popup->Host());
        return;
    }
    popup->state = Popup::State::AnimatingOut;
    popup->AnimateOut({this, [this, left = Engine::Ref<Popup>(popup)] { OnLeft(left); }});
}

void PopupManager::UpdateFront(bool showOverPrevious) {
    Popup* top = popups.empty() ? nullptr : popups.back();
    if (top && frontPopup != top) {
        if (frontPopup && !showOverPrevious) {
            // With A in front and B pushed, Hide(A) clears the front and calls UpdateFront again,
            // which finds no front and brings in B. Only then does A start its exit. A stays in
            // the pile, and returns when B is done.
            Hide(frontPopup, {}, false);
        } else {
            frontPopup = top;
            // A covered popup may be uncovered before its exit has ended; it turns round and comes
            // in again. One that is closed for good doesn't.
            const bool isComingBack = top->state == Popup::State::AnimatingOut && !top->destroyAfterAnim;
            if (top->state == Popup::State::Hidden || isComingBack) {
                top->Host()->SetActive(true);
                top->state = Popup::State::AnimatingIn;
                OnPopupShow(top);
                top->AnimateIn({top, [top] { top->state = Popup::State::Idle; }});
            }
        }
    }
    // During a swap the inner call has told the listeners already, so they hear of the same front
    // twice.
    OnFrontPopupchanged(frontPopup);
}

void PopupManager::OnLeft(Engine::Ref<Popup> popup) {
    popup->state = Popup::State::Hidden;
    popup->Host()->SetActive(false);
    if (popup->destroyAfterAnim) Engine::Destroy(popup->Host());
    SortPopups();
    OnPopupHide(popup);
}

void PopupManager::ShowBackground() {
    if (!bg) return;
    bg->Host()->SetActive(true);
    MonoBehaviorExtensions::DoAfterAnimation(bg, BackgroundClip);
}

void PopupManager::HideBackground(float exitTime) {
    if (!bg || !bg->ActiveAndEnabled()) return;
    // It is gone together with the popup.
    const auto* player = bg->GetInChildren<Engine::ClipPlayer>();
    const Engine::ClipState* clip = player ? player->State(BackgroundClip) : nullptr;
    // The sheet waits so that both end together: an exit of 0.5 and a clip of 0.3 give a delay of
    // 0.2. A shorter exit gives 0, not a negative delay.
    const float delay = clip ? std::max(0.0f, exitTime - clip->Length()) : 0;
    MonoBehaviorExtensions::DoAfterAnimation(bg, BackgroundClip, -1,
                                             {bg, [sheet = bg] { sheet->Host()->SetActive(false); }}, delay);
}

void PopupManager::SortPopups() {
    // Goes by the children and not by the pile, because a closed popup has left the pile but is
    // still on the screen.
    for (Popup* popup : GetAllInChildren<Popup>()) {
        const bool inFront = popup == frontPopup;
        auto* canvas = popup->Get<Engine::Canvas>();
        if (!canvas) {
            // The front one needs no canvas of its own; one that it got while it was behind stays,
            // with its override switched off.
            if (inFront) continue;
            canvas = popup->Host()->AddComponent<Engine::Canvas>();
        }
        canvas->SetOverrideSorting(!inFront);
        canvas->SetOrder(-1);
        canvas->SetSortingLayer("Default");
    }
}
