#pragma once

#include <string_view>

// Notes what an outside service would have been told, one line each. Keys are left out.
void WriteToIntegrationsLog(std::string_view what);
