#pragma once

#include <string>
#include <vector>

#include "flow/popups/Popup.h"

namespace Engine {
class TextInput;
}

// Asks for a place in the story, written "1_0_3,5": chapter, part and open nodes, or "null" for the day's beginning.
class NodeSelectorPopup : public Popup {
public:
    // Begins with the place in info, if that is one. However it is closed, it gives a place.
    static void Show(const std::string& info, Engine::Callback<const std::string&> onClose);
    static std::vector<std::string> Pieces(const std::string& place);

    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    Engine::Callback<const std::string&> onClose;
    Engine::Ref<Engine::TextInput> chapterInput;
    Engine::Ref<Engine::TextInput> partInput;
    Engine::Ref<Engine::TextInput> nodeInput;

    BOOST_DESCRIBE_CLASS(NodeSelectorPopup, (Popup), (), (), (chapterInput, partInput, nodeInput))
};
