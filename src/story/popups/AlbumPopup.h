/*
 * A popup that Show creates and hands to the popup manager, and that the "close" button ends.
 */
#pragma once

#include "flow/popups/PellwynPopup.h"

namespace Engine {
class Text;
}

// Tells the player about the photo album.
class AlbumPopup : public PellwynPopup {
public:
    static void Show(Engine::Action onClose = {}, Engine::Action onRefill = {});

    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    // Kept from Show until the "close" button passes it to Close.
    Engine::Action onClose;
    // OnStart leaves one of these two on.
    Engine::Ref<Engine::Text> albumNotActiveYet;
    Engine::Ref<Engine::Text> albumActive;

    BOOST_DESCRIBE_CLASS(AlbumPopup, (PellwynPopup), (), (), (albumNotActiveYet, albumActive))
};
