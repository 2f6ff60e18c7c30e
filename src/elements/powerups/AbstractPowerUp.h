#pragma once

#include <optional>

#include "board/level/LevelEndHold.h"
#include "core/Framework.h"
#include "engine/objects/Component.h"
#include "services/state/Savegame.h"

namespace Gemvale::Core::PowerUps {

// A tool that the player uses on the board once, or chooses before a level. Its template lies in the power-up set; each
// use works on a copy.
class AbstractPowerUp : public Engine::Component {
public:
    Engine::Event<AbstractPowerUp*> OnSelected;
    Engine::Event<AbstractPowerUp*> OnDeselected;
    Engine::Event<AbstractPowerUp*> OnUsing;
    Engine::Event<AbstractPowerUp*> OnCancel;
    Engine::Event<AbstractPowerUp*> OnFinish;

    bool Selected = false;
    bool IsRunning = false;
    std::string id;    // the name of its PowerupType
    std::string View;  // project path of the view's template
    bool canSelectMultipleBoardPieces = false;
    Engine::Ref<PowerUpView> powerUpView;
    Engine::Ref<Engine::SceneObject> viewGO;
    PowerupSubType subType = PowerupSubType::PowerUp;
    Engine::Ref<Engine::Sprite> icon;
    int unlockLevel = 5;
    int freeAmount = 1;

    virtual void Clean();
    virtual void Init();
    virtual void Select();
    virtual void Deselect();
    virtual void Use(Engine::Action finishCallback);
    virtual void Execute(Engine::Action finishCallback);
    virtual void Cancel();
    virtual void Finish();

    static std::optional<PowerupType> PowerUpIdToType(const std::string& id);
    PowerupType type() const;
    int PurchaseCost() const;
    int PurchaseAmount() const;
    int UnlockLevel() const;
    int FreeAmount() const;
    std::string Name() const override;  // as the player reads it
    std::string Description() const;
    // Its entry in the save game, made when there is none.
    static Savegame::PowerUpInfo& GetPowerUpInfo(PowerupType type);
    int Amount() const;  // how many the player owns
    void SetAmount(int value);
    bool IsUnlocked() const;
    bool JustUnlocked() const;

protected:
    mutable std::optional<PowerupType> _type;

private:
    LevelEndHold endHold;  // what it does still counts for a level that is about to end

    BOOST_DESCRIBE_CLASS(AbstractPowerUp, (Engine::Component),
                         (id, View, canSelectMultipleBoardPieces, subType, icon, unlockLevel, freeAmount), (), ())
};

}  // namespace Gemvale::Core::PowerUps
