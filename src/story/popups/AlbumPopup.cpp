/*
 * Shows one of two texts about the album, chosen by how far the player has come in the story.
 */
#include "story/popups/AlbumPopup.h"

#include "engine/register/Register.h"
#include "engine/ui/Text.h"
#include "flow/popups/PopupManager.h"
#include "story/chapters/CurrentChapter.h"

REGISTER_CLASS(AlbumPopup)

namespace {

constexpr int FirstChapterWithAlbum = 2;

}  // namespace

void AlbumPopup::Show(Engine::Action onClose, Engine::Action) {
    auto* popup = PopupManager::Create<AlbumPopup>("Map/AlbumPopup");
    // Without a popup the caller is answered at once, or it would wait for a closing that never
    // comes.
    if (!popup) return onClose();
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
}

void AlbumPopup::OnStart() {
    // Index 1 gives albumNotActiveYet, 2 and above albumActive.
    const bool isActive = CurrentChapter::Index() >= FirstChapterWithAlbum;
    albumNotActiveYet->Host()->SetActive(!isActive);
    albumActive->Host()->SetActive(isActive);
}

void AlbumPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "close") Close(onClose);
}
