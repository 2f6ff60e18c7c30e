#pragma once

#include "engine/content/Resources.h"

// The keys that the game shows to outside services and to its own save files, by name. They are settings and stand in
// "Data/ServiceKeys", never in the code, and never in a log.
class ServiceKeys : public Engine::Asset {
public:
    Engine::OrderedMap<std::string, std::string> keys;

    // Empty when there is none.
    static std::string Get(const std::string& name);

    BOOST_DESCRIBE_CLASS(ServiceKeys, (Engine::Asset), (keys), (), ())
};
