#pragma once

#include <vector>

#include "flow/popups/PellwynPopup.h"

namespace Engine {
class Sprite;
}

// Where coins can be had.
class StorePopup : public PellwynPopup {
public:
    static void Show(Engine::Action onClose = {});

    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    Engine::Action onClose;

    BOOST_DESCRIBE_CLASS(StorePopup, (PellwynPopup), (), (), ())
};

// The store's shelves. They only look like ones: whoever wants to buy waits for a connection that never comes.
class FakeStorePopup : public StorePopup {
public:
    static constexpr const char* PURCHASE_BUTTON_BASE_TAG = "purchasePack";

    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    void InitPack(Engine::SceneObject* pack, int packIdx) const;

    Engine::Ref<Engine::SceneObject> packsParent;  // its first child is copied for each pack
    std::vector<Engine::Ref<Engine::Sprite>> packImages;

    BOOST_DESCRIBE_CLASS(FakeStorePopup, (StorePopup), (), (), (packsParent, packImages))
};

class FakeStoreConnectingPopup : public PellwynPopup {
public:
    static void Show();

    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    float connectionDelay = 5;

    BOOST_DESCRIBE_CLASS(FakeStoreConnectingPopup, (PellwynPopup), (), (), (connectionDelay))
};

class FakeStoreErrorPopup : public PellwynPopup {
public:
    static void Show();

    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

    BOOST_DESCRIBE_CLASS(FakeStoreErrorPopup, (PellwynPopup), (), (), ())
};
