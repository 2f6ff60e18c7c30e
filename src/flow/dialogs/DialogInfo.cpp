#include "flow/dialogs/DialogInfo.h"

#include <array>

#include "flow/dialogs/DialogSpeaker.h"

REGISTER_CLASS(DialogInfo)
REGISTER_CLASS(DialogInfo::DialogSetup, .As("DialogInfo+DialogSetup"))
REGISTER_CLASS(DialogInfo::DialogLines, .As("DialogInfo+DialogLines"))

std::string DialogInfo::DialogLines::GetExpression(int i) const {
    const std::array faces{&expression0, &expression1, &expression2, &expression3};
    const auto* face = i >= 0 && i < std::ssize(faces) ? LoadReferenced<ExpressionIdentifier>(*faces[i]) : nullptr;
    return face ? face->Name() : "default";
}
