#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"

namespace Engine {
class Material;
}

// Covers a part of the map until the story opens it: a roof, mist, brambles. The save game knows it by its object's
// name.
class AreaMask : public Engine::Component {
public:
    bool AlreadyRevealed() const;
    void EnableRenderers(bool enable);
    // Fades it away for good, or in again for this visit.
    void Unmask(float duration, bool mask);

    void OnStart() override { EnableRenderers(!AlreadyRevealed()); }

private:
    void PrepareMaterialsForBlending();
    void SetAlpha(float alpha);

    bool materialsReady = false;
    std::vector<Engine::Ref<Engine::Material>> materials;  // its own copies
    Engine::Tween fade;

    BOOST_DESCRIBE_CLASS(AreaMask, (Engine::Component), (), (), ())
};
