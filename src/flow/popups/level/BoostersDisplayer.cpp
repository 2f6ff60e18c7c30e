/*
 * Lets the player pick boosters before a level, explains a new one, and shows single power-ups.
 * BoostersDisplayer fills each place with an item, gives its button a numbered id, and later
 * collects the picked types. An item keeps no flag for being picked: Refresh switches its
 * contents, and IsSelected reads which one is active. BoostersTuto looks through the displayer's
 * boosters for one just unlocked and points a balloon at its place.
 */
#include "flow/popups/level/BoostersDisplayer.h"

#include <algorithm>
#include <utility>

#include "board/grid/ConfigurationSets.h"
#include "elements/powerups/AbstractPowerUp.h"
#include "engine/objects/Scene.h"
#include "engine/system/Format.h"
#include "engine/system/Settings.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "flow/dialogs/DialogManager.h"
#include "flow/economy/PowerupPurchasePopup.h"
#include "flow/popups/Popup.h"
#include "flow/popups/PopupButton.h"
#include "services/GameObjectExtensions2.h"
#include "services/state/LocalizationManager.h"

REGISTER_CLASS(BoostersDisplayerItem)
REGISTER_CLASS(BoostersDisplayer)
REGISTER_CLASS(BoostersTuto)
REGISTER_CLASS(PUAndBoostersViewer::PowerUpBoostersParticles, .As("PUAndBoostersViewer+PowerUpBoostersParticles"))
REGISTER_CLASS(PUAndBoostersViewer)

using Gemvale::Core::PowerupType;
using Gemvale::Core::PowerUps::AbstractPowerUp;

void BoostersDisplayerItem::Refresh(bool selected) {
    // Locked wins over selected, so a locked item can't become picked.
    Engine::SceneObject* shown = !IsUnlocked() ? lockedContent : selected ? selectedContent : unlockedContent;
    for (const auto& content : {lockedContent, unlockedContent, selectedContent}) content->SetActive(content == shown);
    if (auto* button = GetInChildren<Engine::Button>()) button->SetInteractable(IsUnlocked());
    // Both start hidden; a locked item, or one whose booster isn't found, returns below without
    // showing an amount.
    for (const auto& text : {unlockedContentPUText, unlockedContentNoPUText}) text->Host()->SetActive(false);
    if (!IsUnlocked()) return;

    const auto* set = Gemvale::Core::Data::PowerUpsSet::Instance();
    const AbstractPowerUp* booster = set ? set->GetPrefabByPowerUpType(*powerupType) : nullptr;
    if (!booster) return;
    // Searched only in the content now shown, so each content carries its own icon.
    const Engine::SceneObject* icon = TransformExtensions::FindRecursively(shown, "Booster_Icon");
    if (auto* image = icon ? icon->Get<Engine::Image>() : nullptr) image->SetSprite(booster->icon);
    const int amount = booster->Amount();
    (amount > 0 ? unlockedContentPUText : unlockedContentNoPUText)->Host()->SetActive(true);
    // An amount of 3 shows the text "3"; with 0 only unlockedContentNoPUText is visible.
    if (amount > 0) unlockedContentPUText->SetContent(std::to_string(amount));
}

void BoostersDisplayer::OnStart() {
    // The children are the places. Each view goes under its place and not under the host, so the
    // count doesn't grow during the loop.
    for (int i = 0; i < Host()->ChildCount(); i++) {
        Engine::SceneObject* view = Engine::Instantiate(boosterItemPrefab, Host()->Child(i));
        view->SetName("BoosterItem");
        GameObjectExtensions2::ChangeLayerRecursively(view, Host()->Layer());
        auto* item = view->Get<BoostersDisplayerItem>();
        boosterItems.push_back(item);
        const AbstractPowerUp* booster = i < int(boosters.size()) ? boosters[i].Readable() : nullptr;
        // Places beyond the end of boosters, and boosters not unlocked yet, keep an empty type and
        // so stay locked.
        if (booster && booster->IsUnlocked()) item->powerupType = booster->type();
        item->Refresh(false);
        if (auto* button = item->GetInChildren<PopupButton>()) {
            // The number is the place, counted from 0: "Booster0", "Booster1" and so on.
            button->id = BoostersDisplayerItem::POPUP_BUTTON_ID + std::to_string(i);
        }
    }
}

void BoostersDisplayer::SelectItem(int index) {
    if (index < 0 || index >= int(boosterItems.size())) return;
    BoostersDisplayerItem* item = boosterItems[index];
    if (!item->IsUnlocked()) return;
    if (item->IsSelected()) return item->Refresh(false);
    // An unlocked item got its type from boosters at the same index, so both lists must keep their
    // order after OnStart.
    AbstractPowerUp* booster = boosters[index].Readable();
    if (booster->Amount() > 0) return item->Refresh(true);
    // With none left the pick depends on the purchase popup: its first callback picks the item,
    // its second leaves it unpicked.
    PowerupPurchasePopup::Show(booster, {item, [item] { item->Refresh(true); }},
                               {item, [item] { item->Refresh(false); }});
}

std::vector<PowerupType> BoostersDisplayer::GetSelectedBoosters() const {
    std::vector<PowerupType> selected;
    for (const auto& item : boosterItems) {
        if (!item->IsUnlocked() || !item->IsSelected()) continue;
        // The same type in two places is reported once, in the order of the places.
        if (std::ranges::find(selected, *item->powerupType) == selected.end()) selected.push_back(*item->powerupType);
    }
    return selected;
}

// Under another popup it would explain what can't be seen.
void BoostersTuto::OnUpdate() {
    const auto* popup = GetInParents<Popup>();
    if (hasChecked || (popup && popup->InBackground())) return;
    // Set whatever the check finds, so it runs once for each instance and not every frame.
    hasChecked = true;
    CheckBoostersTutorial();
}

void BoostersTuto::CheckBoostersTutorial() {
    const auto* displayer = GetInChildren<BoostersDisplayer>();
    if (!displayer) return;
    const auto isNew = [](const auto& booster) { return booster.Readable() && booster.Readable()->JustUnlocked(); };
    const auto booster = std::ranges::find_if(displayer->boosters, isNew);
    // If none is new, this equals the size: with 3 boosters it is 3, and the next line returns.
    // That line also covers a place without a node.
    const std::size_t place = booster - displayer->boosters.begin();
    if (place >= displayer->boosters.size() || place >= nodes.size()) return;

    // Hammer gives HAMMER, hence the setting "HAMMER_tutoShowed" and the text
    // BOOSTER_HAMMER_TUTORIAL. Renaming the enum value would change both.
    const std::string type = Engine::ToUpper(Engine::NameOf(booster->Readable()->type()));
    const std::string flag = type + "_tutoShowed";
    auto* dialog = Engine::Settings::GetInt(flag) == 0 ? DialogManager::Instance() : nullptr;
    if (!dialog) return;
    dialog->SetTutorialPosition(tutorialBalloonPos, false);
    const std::string words = LocalizationManager::Instance()->GetText(Engine::Format("BOOSTER_{0}_TUTORIAL", type));
    // The back key must not take away what the balloon points at.
    const Engine::Ref<Popup> popup = GetInParents<Popup>();
    // The old value is kept, so a popup that couldn't be closed before doesn't become closable
    // afterwards.
    const bool couldBeClosed = popup && std::exchange(popup->closeOnBackgroundClicked, false);
    const auto onHidden = [popup, couldBeClosed, flag] {
        if (popup) popup->closeOnBackgroundClicked = couldBeClosed;
        // Written only once the dialog is hidden; an explanation that was cut off earlier doesn't
        // count as shown.
        Engine::Settings::SetInt(flag, 1);
    };
    // Each step starts in the callback of the one before: set up, say the phrase, hide, then
    // onHidden.
    dialog->Setup([dialog, words, onHidden, node = nodes[place]] {
        dialog->ShowPhrase(words, node, nullptr, false, [dialog, onHidden](bool) { dialog->Hide(onHidden); });
    });
}

void PUAndBoostersViewer::OnCreate() {
    // All sparks start switched off, because Show only switches on those of its own type.
    for (const auto& one : pubParticles) {
        if (one.goPowerUpBooster) one.goPowerUpBooster->SetActive(false);
    }
}

AbstractPowerUp* PUAndBoostersViewer::powerUp() const {
    return shownPowerUp.Readable();
}

void PUAndBoostersViewer::SetPowerUp(AbstractPowerUp* value) {
    shownPowerUp = value;
    Show();
}

void PUAndBoostersViewer::Show() {
    const AbstractPowerUp* shown = powerUp();
    // Without a power-up the image and the sparks stay as they are.
    if (!shown) return;
    if (puImage) puImage->SetSprite(shown->icon);
    // A type may have no entry, or an entry without an object; then only the image is set.
    const auto own = std::ranges::find(pubParticles, shown->type(), &PowerUpBoostersParticles::pubType);
    if (own != pubParticles.end() && own->goPowerUpBooster) own->goPowerUpBooster->SetActive(true);
}
