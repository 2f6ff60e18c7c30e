/*
 * Takes the savegame's pending trouble and, if there is one, shows it in an InfoPopup with
 * localized texts. The caller's callback goes along to that popup.
 */
#include "flow/popups/SavegameNotice.h"

#include "engine/content/Resources.h"
#include "engine/drawing/Sprite.h"
#include "flow/popups/InfoPopup.h"
#include "services/state/LocalizationManager.h"
#include "services/state/Savegame.h"

bool SavegameNotice::ShowIfDue(Engine::Action onRead) {
    const Savegame::Trouble trouble = Savegame::Current().TakeTrouble();
    if (trouble == Savegame::Trouble::None) return false;
    // NotRead leads to SAVEGAME_NOT_READ_TITLE and SAVEGAME_NOT_READ_MESSAGE; any other trouble
    // uses the SAVEGAME_NOT_WRITTEN pair.
    const std::string key = trouble == Savegame::Trouble::NotRead ? "SAVEGAME_NOT_READ" : "SAVEGAME_NOT_WRITTEN";
    auto* texts = LocalizationManager::Instance();
    InfoPopup::Show(texts->GetText(key + "_TITLE"), texts->GetText(key + "_MESSAGE"), texts->GetText("OK"),
                    Engine::Load<Engine::Sprite>("Art/Board/TileBlue"), std::move(onRead));
    return true;
}
