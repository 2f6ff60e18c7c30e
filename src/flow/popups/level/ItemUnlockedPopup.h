#pragma once

#include "core/Framework.h"
#include "flow/popups/Popup.h"

namespace Engine {
class Text;
}  // namespace Engine

// Presents a tool that the player can use from now on.
class ItemUnlockedPopup : public Popup {
public:
    static void Show(Gemvale::Core::PowerUps::AbstractPowerUp* powerup, Engine::Action onClose);

    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    Engine::Ref<Gemvale::Core::PowerUps::AbstractPowerUp> powerup;
    Engine::Action onClose;
    Engine::Ref<Engine::Text> titleText;
    Engine::Ref<Engine::Text> descriptionText;

    BOOST_DESCRIBE_CLASS(ItemUnlockedPopup, (Popup), (), (), (titleText, descriptionText))
};
