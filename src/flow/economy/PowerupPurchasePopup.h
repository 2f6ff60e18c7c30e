#pragma once

#include "core/Framework.h"
#include "flow/popups/PellwynPopup.h"

namespace Engine {
class Text;
}  // namespace Engine

// Sells a few of one tool for coins.
class PowerupPurchasePopup : public PellwynPopup {
public:
    static void Show(Gemvale::Core::PowerUps::AbstractPowerUp* powerup, Engine::Action onPurchase,
                     Engine::Action onClose);

    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    void Purchase();

    Engine::Ref<Engine::Text> titleLabel;
    Engine::Ref<Engine::Text> amountLabel;
    Engine::Ref<Engine::Text> costLabel;
    Engine::Ref<Engine::Text> description;
    Engine::Ref<Engine::SceneObject> coinsUI;  // the map shows its own
    Engine::Action onPurchase;
    Engine::Action onClose;
    Engine::Ref<Gemvale::Core::PowerUps::AbstractPowerUp> powerup;

    BOOST_DESCRIBE_CLASS(PowerupPurchasePopup, (PellwynPopup), (), (),
                         (titleLabel, amountLabel, costLabel, description, coinsUI))
};
