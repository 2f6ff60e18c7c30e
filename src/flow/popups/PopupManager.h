#pragma once

#include <string>
#include <vector>

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "flow/popups/Popup.h"

class PopupBG;

// The scene's pile of popups. Only the top one is in front; those below wait hidden, or stay visible behind it.
class PopupManager : public Engine::Component {
public:
    Engine::Event<Popup*> OnPopupShow;          // it begins to come in
    Engine::Event<Popup*> OnPopupHide;          // it has left the screen
    Engine::Event<Popup*> OnFrontPopupchanged;  // also told when it stays the same; none when the last one leaves

    // None, and an error, in a scene that has no popups.
    static PopupManager* Instance();
    // The popup in front, or none, also in a scene that has no popups.
    static Popup* Front();
    // Of the template "Popups/" + name; none, and an error, when there is no such template. Who asked for the popup is
    // then answered as if it had been closed.
    static Popup* CreatePopupFromName(const std::string& name);
    static Popup* CreatePopupFromPrefab(const Engine::SceneObject* source);
    template <class T>
    static T* Create(const std::string& name) {
        return Engine::As<T>(CreatePopupFromName(name));
    }

    void Show(Popup* popup);
    // Closes it for good. The callback runs at once, when the popup is off the pile but still on the screen; it isn't
    // called for a popup that is on its way out already, which is worth a warning.
    void Done(Popup* popup, Engine::Action onDone = {});
    void Hide(Popup* popup, Engine::Action onDone, bool destroy);

    bool IsShowingPopups() const { return !popups.empty(); }
    // Also by one that is on its way out.
    bool IsScreenCovered() const { return GetInChildren<Popup>(); }
    Popup* FrontPopup() const { return frontPopup; }
    const std::vector<Engine::Ref<Popup>>& Popups() const { return popups; }  // the top one last

    void OnDestroy() override;

private:
    void UpdateFront(bool showOverPrevious);
    void OnLeft(Engine::Ref<Popup> popup);
    void ShowBackground();
    void HideBackground(float exitTime);
    void SortPopups();

    Engine::Ref<PopupBG> bg;
    Engine::Ref<Popup> frontPopup;
    std::vector<Engine::Ref<Popup>> popups;

    BOOST_DESCRIBE_CLASS(PopupManager, (Engine::Component), (), (), (bg))
};
