#pragma once

#include "core/Framework.h"

// For the game's own classes, which live outside all namespaces and name the framework's without theirs.
// Two names exist on both sides and are always written in full: Singleton and Debug.
using namespace Gemvale::Core;
