/*
 * Declares the registry through which power-ups are chosen, put back, cancelled and finished by
 * id. Templates and active copies are kept apart: one lookup reads the templates, the other the
 * copies that are in play. Each change of state has its own event carrying the id, so listeners
 * need no pointer to the copy.
 */
#pragma once

#include <map>

#include "elements/powerups/AbstractPowerUp.h"
#include "matching/AbstractController.h"

namespace Gemvale::Core::Controller {

// Hands out working copies of power-ups and tells everybody by id what becomes of them.
class PowerUpsController : public AbstractController {
public:
    Engine::Event<const std::string&> OnPowerUpSelected;
    // Not sent for a use that happens inside Select, as the controller subscribes after it.
    Engine::Event<const std::string&> OnPowerUpUsed;
    Engine::Event<const std::string&> OnPowerUpDeselected;
    Engine::Event<const std::string&> OnPowerUpFinished;
    Engine::Event<const std::string&> OnPowerUpCancelled;

    std::string parentName = "ActivePowerUps";
    Engine::Ref<Engine::SceneObject> parent;
    Engine::Ref<Data::PowerUpsSet> PowerUpsSet;
    // Templates from PowerUpsSet; SelectPowerUp clones them and never activates them directly.
    std::vector<Engine::Ref<AbstractPowerUp>> PowerUpsAvailables;
    std::map<std::string, int> PowerUpsCount;
    // Entry i belongs to entry i of ActivePowerUps.
    std::vector<std::string> activePowerUpsIds;
    std::vector<Engine::Ref<AbstractPowerUp>> ActivePowerUps;
    // Filled on selection, not on use, and emptied by a deselection.
    std::string currentPowerUpInUse;

    void InitializeController() override;

    virtual void LoadPowerUps();
    // None when it is active already or unknown.
    virtual AbstractPowerUp* SelectPowerUp(const std::string& id, bool deselectPreviousPowerUps);
    virtual void DeselectPowerUp(const std::string& id);
    void DeselectAll();
    // The tool that the player has in hand goes back unspent, unless it is at work already.
    void PutBackUnused();
    void ActivatePowerUp(AbstractPowerUp* powerUp);
    void CancelPowerUp(const std::string& id);
    void FinishPowerUp(const std::string& id);
    virtual void PowerUpObject_OnUsing(AbstractPowerUp* powerUp);
    virtual AbstractPowerUp* GetPowerUp(const std::string& id) const;
    virtual AbstractPowerUp* GetActivePowerUp(const std::string& id) const;
    // Null for an unknown id and also for a power-up of another type.
    template <class T>
    T* GetPowerUp(const std::string& id) const {
        return dynamic_cast<T*>(GetPowerUp(id));
    }
    template <class T>
    T* GetActivePowerUp(const std::string& id) const {
        return dynamic_cast<T*>(GetActivePowerUp(id));
    }
    virtual bool IsAnyPowerUpRunning() const;
    virtual bool IsRunningPowerUp(const std::string& id) const;
    virtual bool CanSelect(const std::string& id) const;
    virtual const std::vector<Engine::Ref<AbstractPowerUp>>& GetPowerUpsAvailables() const {
        return PowerUpsAvailables;
    }
    // The base gives 3 for whatever id; LoadPowerUps stores the answer in PowerUpsCount, so an
    // override takes effect at loading.
    virtual int GetPowerUpsAvailables(const std::string& /*id*/) const { return 3; }

private:
    BOOST_DESCRIBE_CLASS(PowerUpsController, (AbstractController), (parentName, PowerUpsSet), (), ())
};

}  // namespace Gemvale::Core::Controller
