#pragma once

#include "engine/content/Resources.h"

// A configuration asset that the save game refers to: a character, an outfit, an expression, a thing on the map.
class PersistentDataObject : public Engine::Asset {
public:
    std::string friendlyId;

    // Keys what the save game keeps of it.
    const std::string& PersistentId() const;

private:
    std::string guid;
    mutable std::string persistentId;

    BOOST_DESCRIBE_CLASS(PersistentDataObject, (Engine::Asset), (friendlyId), (), (guid))
};
