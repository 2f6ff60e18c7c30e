/*
 * Keeps one list of containers for the whole program: Register adds to it, and the destructor
 * erases every entry of the container, so no pointer outlives its object.
 */
#include "services/AbstractCheatsContainer.h"

namespace {

// Never freed: containers may end after all other statics.
std::vector<AbstractCheatsContainer*>& Containers() {
    static auto* containers = new std::vector<AbstractCheatsContainer*>;
    return *containers;
}

}  // namespace

const std::vector<AbstractCheatsContainer*>& AbstractCheatsContainer::Registered() {
    return Containers();
}

void AbstractCheatsContainer::Register() {
    Containers().push_back(this);
}

AbstractCheatsContainer::~AbstractCheatsContainer() {
    std::erase(Containers(), this);
}
