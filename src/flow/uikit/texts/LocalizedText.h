#pragma once

#include <string>

#include "engine/objects/Component.h"

// Shows the text of a key on its object's label, in whatever language is loaded.
class LocalizedText : public Engine::Component {
public:
    const std::string& Key() const { return key; }
    void SetKey(const std::string& value);
    void OnStart() override;
    void OnDestroy() override;

private:
    void Refresh();

    std::string key;
    bool uppercase = false;

    BOOST_DESCRIBE_CLASS(LocalizedText, (Engine::Component), (), (), (key, uppercase))
};
