#include "story/items/UnmaskArea.h"

#include "services/UniqueId.h"
#include "story/items/AreaMask.h"

REGISTER_CLASS(UnmaskArea)

AreaMask* UnmaskArea::GetAreaMask() const {
    return UniqueIdManager::Find<AreaMask>(areaMask);
}

void UnmaskArea::Unmask(bool animated) {
    if (AreaMask* mask = GetAreaMask()) mask->Unmask(animated ? ImmediateDuration() : 0, show);
}

void UnmaskArea::PlayImp(Engine::Action onComplete) {
    Unmask(true);
    onComplete();
}

// A player's save game already says what was revealed, unless another version of the game has put this behind them.
void UnmaskArea::SimulateImp() {
    if (show) return;
    if (const AreaMask* mask = GetAreaMask(); mask && !mask->AlreadyRevealed()) Unmask(false);
}
