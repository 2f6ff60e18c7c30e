#include "characters/animation/AnimateNodeBase.h"

#include "characters/Assured.h"

REGISTER_CLASS(AnimateNodeBase)

void AnimateNodeBase::PlayImp(Engine::Action onComplete) {
    Play(false, Assured(this, std::move(onComplete)));
}

void AnimateNodeBase::PlayInstantlyImp() {
    if (ShouldPlayInstanly()) Play(true, {});
}
