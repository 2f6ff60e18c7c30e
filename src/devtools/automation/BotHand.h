#pragma once

#include <string_view>

namespace Engine {
class SceneObject;
}
class ClickableControl;

// How the bots press buttons: as a finger that taps them, so that a button can refuse as it would a player.
// Each gives whether there was such a button.
namespace BotHand {

bool Release(ClickableControl* button);
// The first button on the object or below it.
bool ReleaseIn(Engine::SceneObject* object);
// The one of this name, anywhere below the object.
bool Release(Engine::SceneObject* root, std::string_view name);
bool ReleaseInFrontPopup(std::string_view name);

}  // namespace BotHand
