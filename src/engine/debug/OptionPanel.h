#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/debug/DebugOption.h"

// The page on which a developer reads and changes the options of all containers, by category. F1 or the tab at the
// screen's right edge opens it. A value is read when it is shown: on opening, after an edit, and after its container
// has given notice.
namespace Engine::OptionPanel {

// Does nothing outside a debug build, and nothing the second time.
void Start();
bool IsOpen();
void SetOpen(bool open);

// Until it is removed or ends.
void Add(OptionContainer* container);
// The same, and it doesn't end before it is removed.
void Add(std::shared_ptr<OptionContainer> container);
void Remove(OptionContainer* container);
std::vector<OptionContainer*> Containers();

// Options of this name stay on the screen while the panel is closed.
void Pin(const std::string& name, bool pinned = true);

}  // namespace Engine::OptionPanel
