#pragma once

#include <string>
#include <string_view>

#include "engine/register/Types.h"

// Turns a level that was drawn with letters into the text of a level file. What the letters and words mean stands in
// the legend, as pieces of level files; assets/README.md tells how to write both. Throws an Engine::ContentError that
// names the line.
std::string CompileLevel(std::string_view source, const Engine::Json& legend);
