#include "flow/scenes/level/GamePanelCharacters.h"

#include "engine/content/Resources.h"
#include "engine/ui/Image.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(GameObjectivePanelCharacters)
REGISTER_CLASS(GameLosePanelCharacters)

namespace {

void ShowMarlo(Engine::Image* image, const char* expression) {
    if (!image || Savegame::Current().currentChapter != 1) return;
    if (auto* portrait = Engine::Load<Engine::Sprite>(std::string("CharacterExpressions/Marlo/") + expression)) {
        image->SetSprite(portrait);
    }
}

}  // namespace

void GameObjectivePanelCharacters::OnCreate() {
    ShowMarlo(rightCharacter, "default");
}

void GameLosePanelCharacters::OnCreate() {
    ShowMarlo(character, "excuse");
}
