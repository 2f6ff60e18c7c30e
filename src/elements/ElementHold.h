#pragma once

#include "core/Framework.h"
#include "engine/objects/Object.h"

namespace Gemvale::Core::BoardElement {

// Freezes a cell or a tile while its owner works with it: nobody moves, matches or destroys it, and the level doesn't
// end. For an owner who has frozen it already, a second one does nothing.
//
// A component that is destroyed keeps its members for a while, and so releases it in OnDestroy.
class ElementHold {
public:
    ElementHold() = default;  // holds nothing
    ElementHold(Match3BoardElement* element, Engine::Object* owner);
    // Also retains it, so that nobody else builds upon it or takes it as a target.
    static ElementHold Retaining(Match3BoardElement* element, Engine::Object* owner);
    ElementHold(ElementHold&& other) noexcept;
    ElementHold& operator=(ElementHold&& other) noexcept;
    ~ElementHold() { Release(); }

    void Release();
    bool IsOn(const Match3BoardElement* element) const;

private:
    Engine::Ref<Engine::Object> owner;
    Engine::Ref<Match3BoardElement> locked;
    Engine::Ref<Match3BoardElement> retained;
};

}  // namespace Gemvale::Core::BoardElement
