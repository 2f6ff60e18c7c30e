/*
 * Routes the story graph by a saved choice. PlayImp finishes at once and only turns a flag; the
 * choosing happens in IteratePorts, when the following nodes are asked for.
 */
#include "story/items/CustomizableItemBranches.h"

#include <algorithm>

#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "story/items/CustomizableItem.h"

REGISTER_CLASS(CustomizableItemBranches)

std::span<const std::string_view> CustomizableItemBranches::OutputPorts() const {
    static constexpr std::string_view Ports[] = {"output", "output2", "output3"};
    return Ports;
}

void CustomizableItemBranches::PlayImp(Engine::Action onComplete) {
    instantPlaying = false;
    onComplete();
}

void CustomizableItemBranches::IteratePorts(bool inputs, const Condition& continueCond) {
    if (inputs || instantPlaying) return SequenceBaseNode::IteratePorts(inputs, continueCond);
    const CustomizableItem* item = CustomizableItem::Find(customizableItemRef);
    const int selected = item && item->Data() ? item->Data()->SelectedSkinIdx() : 0;
    // Variant 1 leads to "output2". The clamp sends a ruin (-1) to "output", and an index above 2
    // to "output3".
    SequenceBaseNode* next = FirstOutput(OutputPorts()[std::clamp(selected, 0, 2)]);
    if (!next) {
        Engine::Log::Error("Customizable Item Branches with empty output");
        next = FirstOutput("output");
    }
    if (next) continueCond(next);
}
