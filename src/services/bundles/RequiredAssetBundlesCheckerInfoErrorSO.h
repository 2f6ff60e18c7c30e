#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/content/Resources.h"
#include "engine/objects/Callback.h"
#include "engine/register/Register.h"

namespace Engine {
class Sprite;
}

// What the player is told when content can't be fetched.
class RequiredAssetBundlesCheckerInfoErrorSO : public Engine::Asset {
public:
    enum class ErrorType { Generic, Download };
    BOOST_DESCRIBE_NESTED_ENUM(ErrorType, Generic, Download)

    // What the player is told of one kind of error.
    struct ErrorInfo {
        ErrorType eType = ErrorType::Generic;
        std::string title;  // this and the next two are keys of texts
        std::string message;
        std::string buttonText;
        Engine::Ref<Engine::Sprite> image;  // may be none

        BOOST_DESCRIBE_CLASS(ErrorInfo, (), (eType, title, message, buttonText, image), (), ())
    };

    std::vector<ErrorInfo> errorsInfo;

    const ErrorInfo* ErrorInfoForType(ErrorType type) const;
    // Calls back when the player has pressed the button; at once, and with a logged error, when there is nothing to
    // say.
    void ShowInfoPopup(ErrorType type, Engine::Action onDone) const;

    // Shows a popup with title, message, text of the button and picture; set by the popups.
    static std::function<void(const std::string&, const std::string&, const std::string&, Engine::Sprite*,
                              Engine::Action)>
        showPopup;

    BOOST_DESCRIBE_CLASS(RequiredAssetBundlesCheckerInfoErrorSO, (Engine::Asset), (errorsInfo), (), ())
};
