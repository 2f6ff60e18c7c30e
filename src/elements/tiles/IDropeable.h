#pragma once

#include "engine/objects/Routine.h"

namespace Gemvale::Core::BoardElement {

// A tile that drops out of the board where the board lets it.
class IDropeable {
public:
    virtual ~IDropeable() = default;
    virtual bool isDropping() const = 0;
    virtual void SetIsDropping(bool value) = 0;
    virtual Engine::Routine Drop() = 0;
};

}  // namespace Gemvale::Core::BoardElement
