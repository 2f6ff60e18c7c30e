#pragma once

#include "elements/BoardElementComponent.h"

namespace Gemvale::Core::BoardComponent {

// Gives the board its sounds. Each instance answers the events of all elements, so a scene holds at most one.
class Sound : public BoardElementComponent {
public:
    std::string destroySound;
    std::string tapFailSound;
    std::string tapSound;
    std::string spawnSound;
    std::string hitSound;

    void OnStart() override;
    void OnDestroy() override;

    virtual void PlaySoundEffect(const std::string& soundName);

private:
    void HandleElementDestroyed(Match3BoardElement* element);
    void HandleElementHit(Match3BoardElement* element);
    void HandleTileTap(DefaultTile* tile);
    void HandleTileTapFail(DefaultTile* tile);
    void HandleTileAttached(DefaultTile* tile);

    BOOST_DESCRIBE_CLASS(Sound, (BoardElementComponent), (destroySound, tapFailSound, tapSound, spawnSound, hitSound),
                         (), ())
};

}  // namespace Gemvale::Core::BoardComponent
