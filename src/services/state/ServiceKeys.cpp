#include "services/state/ServiceKeys.h"

#include "engine/register/Register.h"

REGISTER_CLASS(ServiceKeys)

std::string ServiceKeys::Get(const std::string& name) {
    const auto* settings = Engine::Load<ServiceKeys>("Data/ServiceKeys");
    const std::string* key = settings ? settings->keys.Find(name) : nullptr;
    return key ? *key : std::string();
}
