#pragma once

#include <optional>
#include <vector>

#include "core/Framework.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine

// The place of one booster before a level: locked, with the number that the player has, or picked.
class BoostersDisplayerItem : public Engine::Component {
public:
    static constexpr const char* POPUP_BUTTON_ID = "Booster";

    std::optional<Gemvale::Core::PowerupType> powerupType;  // none while it is locked

    bool IsUnlocked() const { return powerupType.has_value(); }
    bool IsSelected() const { return selectedContent->ActiveSelf(); }
    void Refresh(bool selected);

private:
    Engine::Ref<Engine::SceneObject> lockedContent;
    Engine::Ref<Engine::SceneObject> unlockedContent;
    Engine::Ref<Engine::SceneObject> selectedContent;
    Engine::Ref<Engine::Text> unlockedContentPUText;
    Engine::Ref<Engine::Text> unlockedContentNoPUText;

    BOOST_DESCRIBE_CLASS(BoostersDisplayerItem, (Engine::Component), (), (),
                         (lockedContent, unlockedContent, selectedContent, unlockedContentPUText,
                          unlockedContentNoPUText))
};

// The boosters that the player can take into the next level. Its children are their places.
class BoostersDisplayer : public Engine::Component {
public:
    std::vector<Engine::Ref<Gemvale::Core::PowerUps::AbstractPowerUp>> boosters;  // one for each place
    std::vector<Engine::Ref<BoostersDisplayerItem>> boosterItems;

    // A press on one: picks it, puts it back, or offers to buy some.
    void SelectItem(int index);
    std::vector<Gemvale::Core::PowerupType> GetSelectedBoosters() const;

    void OnStart() override;

private:
    Engine::Ref<Engine::SceneObject> boosterItemPrefab;

    BOOST_DESCRIBE_CLASS(BoostersDisplayer, (Engine::Component), (boosters), (), (boosterItemPrefab))
};

// Explains a booster once, when the player has just unlocked it. Stands above a BoostersDisplayer.
class BoostersTuto : public Engine::Component {
public:
    void CheckBoostersTutorial();

    void OnUpdate() override;

private:
    bool hasChecked = false;
    std::vector<Engine::Ref<Engine::SceneObject>> nodes;  // what the balloon points at, one for each place
    Engine::Vector2 tutorialBalloonPos{0, 0};

    BOOST_DESCRIBE_CLASS(BoostersTuto, (Engine::Component), (), (), (nodes, tutorialBalloonPos))
};

// Shows one power-up or booster with sparks of its own.
class PUAndBoostersViewer : public Engine::Component {
public:
    // What glitters around one power-up.
    struct PowerUpBoostersParticles {
        Gemvale::Core::PowerupType pubType = Gemvale::Core::PowerupType::Hammer;
        Engine::Ref<Engine::SceneObject> goPowerUpBooster;

        BOOST_DESCRIBE_CLASS(PowerUpBoostersParticles, (), (pubType, goPowerUpBooster), (), ())
    };

    Gemvale::Core::PowerUps::AbstractPowerUp* powerUp() const;
    void SetPowerUp(Gemvale::Core::PowerUps::AbstractPowerUp* value);
    void Show();

    void OnCreate() override;

private:
    Engine::Ref<Engine::Image> puImage;
    std::vector<PowerUpBoostersParticles> pubParticles;
    Engine::Ref<Gemvale::Core::PowerUps::AbstractPowerUp> shownPowerUp;

    BOOST_DESCRIBE_CLASS(PUAndBoostersViewer, (Engine::Component), (), (), (puImage, pubParticles))
};
