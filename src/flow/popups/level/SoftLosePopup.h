#pragma once

#include "core/Framework.h"
#include "flow/popups/Popup.h"

namespace Engine {
class Text;
}
class LocalizedText;

// The moves or the time are used up: it offers more for coins. The opener takes the coins and gives the moves.
class SoftLosePopup : public Popup {
public:
    // Without enough coins the popup stays open, and onContinueToStore is called.
    static SoftLosePopup* Show(int continueCost, Engine::Action onContinue, Engine::Action onContinueToStore,
                               Engine::Action onClose);

    Engine::Ref<Engine::SceneObject> buttonContinue;

    // Called by the popup's clip on its way out: the board goes too when the player has given up.
    void HideBoard();

    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    void ShowLevel(const Gemvale::Core::Match3BoardGameLogic& logic);

    int continueCost = 0;
    Engine::Action onContinue;
    Engine::Action onContinueToStore;
    Engine::Action onClose;
    Engine::Ref<LocalizedText> title;
    Engine::Ref<Engine::Text> loseReasonText;
    Engine::Ref<Engine::Text> movesText;  // how many it offers
    Engine::Ref<Engine::SceneObject> buttonClose;
    Engine::Ref<Engine::SceneObject> losePanelInfiniteLivesPivot;
    Engine::Ref<Engine::SceneObject> losePanelNormalLivesPivot;
    bool mustHideBoard = false;

    BOOST_DESCRIBE_CLASS(SoftLosePopup, (Popup), (buttonContinue, HideBoard), (),
                         (title, loseReasonText, movesText, buttonClose, losePanelInfiniteLivesPivot,
                          losePanelNormalLivesPivot))
};
