#pragma once

#include "engine/objects/Callback.h"

// Tells the player, in plain words and once, that their game couldn't be read or can't be written.
namespace SavegameNotice {

// False when there is nothing to tell; nobody is called then.
bool ShowIfDue(Engine::Action onRead = {});

}  // namespace SavegameNotice
