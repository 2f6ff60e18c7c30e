/*
 * Makes an asset's id from friendlyId and guid on first demand and keeps it.
 */
#include "services/state/PersistentDataObject.h"

#include "engine/register/Register.h"

REGISTER_CLASS(PersistentDataObject)

const std::string& PersistentDataObject::PersistentId() const {
    if (persistentId.empty()) persistentId = friendlyId + "_" + guid;
    return persistentId;
}
