#include "story/items/UnmaskArea.h"

#include "engine/system/Device.h"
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

// A player's save game already says what was revealed; only a developer jumps ahead of it.
void UnmaskArea::SimulateImp() {
    if (!Engine::IsDebugBuild() || show) return;
    if (const AreaMask* mask = GetAreaMask(); mask && !mask->AlreadyRevealed()) Unmask(false);
}
