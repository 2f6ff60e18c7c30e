#include "devtools/options/BlackboardDateCheater.h"

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Clock.h"

REGISTER_ENUM(BlackboardDateCheater::Mode)
REGISTER_CLASS(BlackboardDateCheater)

void BlackboardDateCheater::OnCreate() {
    Engine::Destroy(this);
}

std::optional<std::int64_t> BlackboardDateCheater::OverridenDate() {
    const std::int64_t now = Engine::Clock::Utc();
    if (!dateStart) {
        dateStart = now;
        dateCheater = Engine::FindFirst<BlackboardDateCheater>();
    }
    if (!dateCheater || dateCheater->mode == Mode::Remote) return std::nullopt;
    if (dateCheater->mode == Mode::Local) return now;
    if (!dateCheater->overridenDate) return std::nullopt;
    return *dateCheater->overridenDate + (now - *dateStart);
}
