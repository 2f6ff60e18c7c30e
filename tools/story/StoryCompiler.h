#pragma once

#include <string>

#include "story/Output.h"

namespace Story {

// Turns "Story/Chapters" and the days that it lists into chapters, graphs and texts. Scripts, map and cast are taken
// from the engine's content folders. Throws a Fault.
Output Compile();

// Loads the graphs, which must be in the content folders by now, and asks every node whether it is sound. Throws a
// Fault at the line of the first that isn't.
void Validate(const Output& output);

}  // namespace Story
