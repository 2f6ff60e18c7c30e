/*
 * Lets a chapter, a part and nodes be typed into three fields and hands them back as one text
 * joined by underscores. Show fills the fields from the old place, and the close button builds the
 * new one.
 */
#include "devtools/popups/NodeSelectorPopup.h"

#include <sstream>

#include "engine/system/Format.h"
#include "engine/ui/TextInput.h"
#include "flow/popups/PopupManager.h"

REGISTER_CLASS(NodeSelectorPopup)

std::vector<std::string> NodeSelectorPopup::Pieces(const std::string& place) {
    std::vector<std::string> pieces;
    std::istringstream text(place);
    // A trailing '_' adds no piece: "1_0_" gives two, so Show leaves the fields alone.
    for (std::string piece; std::getline(text, piece, '_');) pieces.push_back(piece);
    return pieces;
}

void NodeSelectorPopup::Show(const std::string& info, Engine::Callback<const std::string&> onClose) {
    auto* popup = PopupManager::Create<NodeSelectorPopup>("Map/UICheatsNodeSelectorPopup");
    if (!popup) return;
    popup->onClose = std::move(onClose);
    if (const auto pieces = Pieces(info); pieces.size() >= 3) {
        popup->chapterInput->SetContent(pieces[0]);
        popup->partInput->SetContent(pieces[1]);
        popup->nodeInput->SetContent(pieces[2]);
    }
    PopupManager::Instance()->Show(popup);
}

void NodeSelectorPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag != "close") return;
    // Nodes left empty still give a third piece, as in "1_0_null", which Pieces can split again.
    const std::string nodes = nodeInput->Content().empty() ? "null" : nodeInput->Content();
    const std::string place = Engine::Format("{0}_{1}_{2}", chapterInput->Content(), partInput->Content(), nodes);
    Close([tell = onClose, place] { tell(place); });
}
