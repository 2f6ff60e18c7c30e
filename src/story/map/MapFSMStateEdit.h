#pragma once

#include <string>

#include "core/LockCounter.h"
#include "engine/register/Register.h"
#include "flow/fsm/FSM.h"

class CustomizableItem;
class MapOptionSelector;
class UIButtonClick;

// The player tries an item's variants on the map and takes one: for free when a cut-scene repairs it, and later, after
// a long press, for coins.
class MapFSMStateEdit : public FSM::State2Params<FSM::State*, CustomizableItem*> {
public:
    Engine::Ref<Engine::SceneObject> btnDone;
    Engine::Ref<Engine::SceneObject> btnCancel;

    void Enter(FSM::State* stateToReturnTo, CustomizableItem* item) override;
    void Execute() override;
    void Exit() override;

    CustomizableItem* ItemToEdit() const;
    void UIButtonClick_onAnyButtonClick(const std::string& tag, UIButtonClick* button);

private:
    void SubscribeToEvents(bool subscribe);
    void EditUI_OnOptionChanged(MapOptionSelector* selector);
    void PlayHideAnimation(int selectedSkinIdx);
    void Apply(int selectedSkinIdx);
    void LogChoice(int selectedSkinIdx) const;
    void BackToPrevState(int ofVisit);
    void WaitForALook();

    FSM::State* prevState = nullptr;
    Engine::Ref<MapOptionSelector> optionSelector;
    Engine::Ref<CustomizableItem> itemToEdit;
    int itemIdx = -1;        // is shown
    int cachedItemIdx = -1;  // was saved when the edit began
    int previewChangesCount = 0;
    float enterTimestamp = 0;
    bool isRepaired = true;             // when the edit began
    Match3Engine::LockHold cameraHold;  // during a first choice
    int visit = 0;  // counts the edits: the next one may have begun when the last one's item is built

    BOOST_DESCRIBE_CLASS(MapFSMStateEdit, (), (btnDone, btnCancel), (), ())
};
