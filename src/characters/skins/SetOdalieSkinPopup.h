#pragma once

#include <string>
#include <vector>

#include "flow/popups/PellwynPopup.h"
#include "services/bundles/BundleAssets.h"

namespace Engine {
class Image;
}

class CharacterData;
class PopupButton;
class SkinData;

// Odalie's wardrobe. What is chosen is worn, and saved, at once.
class SetOdalieSkinPopup : public PellwynPopup {
public:
    enum class SetSkinPopupOptionView { InfoView, SetSkinView };

    // An outfit on the rail, with the button that puts it on.
    struct ButtonSkinInfo {
        AssetBundleAssetReference skinRef;  // empty for an outfit that is still to come
        Engine::Ref<PopupButton> skinPopupButton;

        BOOST_DESCRIBE_CLASS(ButtonSkinInfo, (), (skinRef, skinPopupButton), (), ())
    };

    static void Show(SetSkinPopupOptionView view, Engine::Action onClose = {});
    static bool IsAValidRef(const std::string& guid) { return !guid.empty(); }

    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    void SetSkin(const AssetBundleAssetReference& skinRef);

    Engine::Ref<Engine::Image> bigOdalie;
    AssetBundleAssetReference characterRef;
    std::vector<ButtonSkinInfo> allButtonSkins;
    Engine::Ref<Engine::SceneObject> selectSkinView;
    Engine::Ref<Engine::SceneObject> infoView;
    Engine::Action onClose;
    SetSkinPopupOptionView currentView = SetSkinPopupOptionView::InfoView;

    BOOST_DESCRIBE_CLASS(SetOdalieSkinPopup, (PellwynPopup), (), (),
                         (bigOdalie, characterRef, allButtonSkins, selectSkinView, infoView))
};
