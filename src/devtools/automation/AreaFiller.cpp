/*
 * Gives the items below its object the wanted or a random skin, as far as their variants reach.
 */
#include "devtools/automation/AreaFiller.h"

#include <algorithm>

#include "engine/register/Register.h"
#include "engine/system/Random.h"
#include "story/items/CustomizableItem.h"

REGISTER_CLASS(AreaFiller)

void AreaFiller::Fill(int fillOption) {
    for (CustomizableItem* item : GetAllInChildren<CustomizableItem>()) {
        const int variants = item->Data() ? int(item->Data()->variants.size()) : 0;
        if (variants == 1) item->SelectSkin(0, true);
        if (variants <= 1) continue;
        const int wanted = fillOption < 0 ? Engine::Random::Int(0, 3) : fillOption;
        // Option 5 on an item with 3 variants gives index 2, its last.
        item->SelectSkin(std::min(wanted, variants - 1), animated, {}, true, animated);
    }
}
