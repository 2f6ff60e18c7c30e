#include "elements/Sound.h"

#include "elements/DefaultTile.h"
#include "services/sound/SoundEventDispatcher.h"

namespace Gemvale::Core::BoardComponent {

REGISTER_CLASS(Sound)

void Sound::OnStart() {
    BoardElementComponent::OnStart();
    Match3BoardElement::OnAnyElementDestroyed.Add(this, &Sound::HandleElementDestroyed);
    Match3BoardElement::OnStartElementHit.Add(this, &Sound::HandleElementHit);
    DefaultTile::OnTileTap.Add(this, &Sound::HandleTileTap);
    DefaultTile::OnTileTapFail.Add(this, &Sound::HandleTileTapFail);
    DefaultTile::OnAnyTileAttachedToBoard.Add(this, &Sound::HandleTileAttached);
}

void Sound::OnDestroy() {
    Match3BoardElement::OnAnyElementDestroyed.Remove(this, &Sound::HandleElementDestroyed);
    Match3BoardElement::OnStartElementHit.Remove(this, &Sound::HandleElementHit);
    DefaultTile::OnTileTap.Remove(this, &Sound::HandleTileTap);
    DefaultTile::OnTileTapFail.Remove(this, &Sound::HandleTileTapFail);
    DefaultTile::OnAnyTileAttachedToBoard.Remove(this, &Sound::HandleTileAttached);
}

void Sound::PlaySoundEffect(const std::string& soundName) {
    if (auto* dispatcher = Sounds::SoundEventDispatcher::Instance()) dispatcher->PostEvent(soundName);
}

void Sound::HandleElementDestroyed(Match3BoardElement*) {
    PlaySoundEffect(destroySound);
}
void Sound::HandleElementHit(Match3BoardElement*) {
    PlaySoundEffect(hitSound);
}
void Sound::HandleTileTap(DefaultTile*) {
    PlaySoundEffect(tapSound);
}
void Sound::HandleTileTapFail(DefaultTile*) {
    PlaySoundEffect(tapFailSound);
}
void Sound::HandleTileAttached(DefaultTile*) {
    PlaySoundEffect(spawnSound);
}

}  // namespace Gemvale::Core::BoardComponent
