#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/Event.h"

// A value that the debug panel shows and lets be changed.
struct CheatOption {
    std::string name;
    std::string category;
    std::function<float()> get;
    std::function<void(float)> set;
};

// Options for the debug panel. It shows those of all registered containers; a container leaves the list when it ends.
class AbstractCheatsContainer : public Engine::Object {
public:
    // With the name of an option whose value has to be read again.
    Engine::Event<AbstractCheatsContainer*, const std::string&> PropertyChanged;

    static const std::vector<AbstractCheatsContainer*>& Registered();
    void Register();
    ~AbstractCheatsContainer() override;

    virtual std::vector<CheatOption> Options() = 0;
    virtual void Update() = 0;  // once a frame
    virtual void OnPropertyChanged(const std::string& propertyName) { PropertyChanged(this, propertyName); }
};
