#pragma once

#include <string>

#include "sequences/SequenceBaseNode.h"

class CustomizableItem;

// Repairs an item, and waits until it is built. Of several variants the player chooses one.
class CustomizeItemNode : public SequenceBaseNode {
public:
    std::string customizableItemRef;  // the unique id of its object

protected:
    void PlayImp(Engine::Action onComplete) override;
    void PlayInstantlyImp() override { SimulateImp(); }
    void SimulateImp() override;

private:
    CustomizableItem* ItemToRepair() const;
    void OnCustomized(CustomizableItem* item);

    Engine::Action onComplete;

    BOOST_DESCRIBE_CLASS(CustomizeItemNode, (SequenceBaseNode), (customizableItemRef), (), ())
};
