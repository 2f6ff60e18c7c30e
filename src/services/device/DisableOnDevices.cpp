/*
 * Compares the stored device segment with a limit when the component is created, and if the
 * condition holds, switches off or destroys its object or the listed components. The segment comes
 * from the settings, so AndroidBenchmark must have stored it before.
 */
#include "services/device/DisableOnDevices.h"

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Settings.h"
#include "services/device/AndroidBenchmark.h"

REGISTER_ENUM(DisableOnDevices::Action, .As("DisableOnDevices+Action"))
REGISTER_ENUM(DisableOnDevices::Filter, .As("DisableOnDevices+Filter"))
REGISTER_CLASS(DisableOnDevices)

bool DisableOnDevices::AccomplishCondition() const {
    // A device not yet measured counts as the strongest: with the default limit of 1, LessEqual
    // gives 3 <= 1 and nothing is taken away, while Greater applies.
    const int segment = Engine::Settings::GetInt(AndroidBenchmark::DEVICE_SEGMENT, AndroidBenchmark::HIGH_END);
    return filter == Filter::LessEqual ? segment <= qualityLevel : segment > qualityLevel;
}

void DisableOnDevices::OnCreate() {
    if (!AccomplishCondition()) return;
    switch (action) {
        case Action::DeactivateGameObject:
            Host()->SetActive(false);
            break;
        case Action::DestroyGameObject:
            Engine::Destroy(Host());
            break;
        case Action::DisableComponents:
            for (Engine::Component* component : componentsToDestroyDisable) {
                // Entries may be none.
                if (component) component->SetEnabled(false);
            }
            break;
        case Action::DestroyComponents:
            for (Engine::Component* component : componentsToDestroyDisable) Engine::Destroy(component);
            break;
    }
}
