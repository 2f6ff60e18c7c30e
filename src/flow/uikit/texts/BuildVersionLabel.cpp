/*
 * Joins the application version and the version code once, on creation; an object without a text
 * is left as it is.
 */
#include "flow/uikit/texts/BuildVersionLabel.h"

#include "engine/register/Register.h"
#include "engine/ui/Text.h"
#include "services/device/DeviceInfoUtilities.h"

REGISTER_CLASS(BuildVersionLabel)

void BuildVersionLabel::OnCreate() {
    auto* text = Get<Engine::Text>();
    if (!text) return;
    text->SetContent("v" + DeviceInfoUtilities::GetApplicationVersion() + "(" + DeviceInfoUtilities::GetVersionCode() +
                     ")");
}
