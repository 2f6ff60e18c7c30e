#include "flow/dialogs/DialogPortrait.h"

#include "engine/Time.h"
#include "engine/objects/Scene.h"
#include "engine/system/Random.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"

REGISTER_CLASS(DialogPortrait)

namespace {

struct Seconds {
    float least, most;
    float Any() const { return Engine::Random::Cosmetic().Float(least, most); }
};
constexpr Seconds Gaze{1.8f, 5}, Blink{0.1f, 0.13f};
constexpr Seconds Syllable{0.07f, 0.16f}, Pause{0.05f, 0.13f};

Engine::Image* AddLayer(const char* name, Engine::SceneObject* portrait, Engine::Sprite* sprite) {
    if (!sprite) return nullptr;
    Engine::SceneObject* object = Engine::NewObject(name, portrait);
    auto* rect = object->AddComponent<Engine::Rect>();
    rect->SetAnchorMin({0, 0});
    rect->SetAnchorMax({1, 1});
    rect->SetOffsetMin({0, 0});
    rect->SetOffsetMax({0, 0});
    auto* image = object->AddComponent<Engine::Image>();
    image->SetSprite(sprite);
    image->SetKeepAspect(true);
    image->SetCatchesPointer(false);
    object->SetActive(false);
    return image;
}

}  // namespace

void DialogPortrait::SetPictures(Engine::Sprite* eyesShut, Engine::Sprite* mouthOpen) {
    lids = AddLayer("Lids", Host(), eyesShut);
    lips = AddLayer("Lips", Host(), mouthOpen);
    untilLidsMove = Gaze.Any();
}

void DialogPortrait::OnLateUpdate() {
    const float passed = Engine::Time::Delta();
    untilLidsMove -= passed;
    untilLipsMove -= passed;
    if (lids && untilLidsMove <= 0) {
        const bool shuts = !lids->Host()->ActiveSelf();
        lids->Host()->SetActive(shuts);
        untilLidsMove = (shuts ? Blink : Gaze).Any();
    }
    if (lips && (untilLipsMove <= 0 || !talks)) {
        const bool opens = talks && !lips->Host()->ActiveSelf();
        lips->Host()->SetActive(opens);
        untilLipsMove = (opens ? Syllable : Pause).Any();
    }
    // They are tinted and fade together.
    const auto* face = Get<Engine::Image>();
    for (const auto& layer : {lids, lips}) {
        if (layer && face) layer->SetColour(face->Colour());
    }
}
