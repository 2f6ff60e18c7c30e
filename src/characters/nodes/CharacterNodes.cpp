#include "characters/nodes/CharacterNodes.h"

#include <algorithm>

#include "characters/Assured.h"
#include "characters/Character.h"
#include "characters/CharactersCache.h"
#include "characters/skins/SkinData.h"
#include "characters/speech/SpeechBubble.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "services/state/LocalizationManager.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(CharacterAnimateNode)
REGISTER_CLASS(CharacterBackToIdle)
REGISTER_CLASS(CharacterChangeIdleNode)
REGISTER_CLASS(CharacerMoveBaseNode)
REGISTER_CLASS(CharacterMoveTo)
REGISTER_CLASS(CharacterSayNode)
REGISTER_CLASS(CharacterSetPosition)
REGISTER_CLASS(CharacterSetSkinNode)
REGISTER_CLASS(CharacterUnloadNode)

namespace {

Character* FindOrWarn(const SequenceBaseNode& node, const AssetBundleAssetReference& characterRef) {
    Character* character = CharactersCache::Find(characterRef);
    if (!character) {
        Engine::Log::Warning(
            Engine::Format("{0}: \"{1}\" can't be brought on the map", node.ToText(), characterRef.assetGUID));
    }
    return character;
}

void Unload(const AssetBundleAssetReference& characterRef) {
    if (auto* cache = CharactersCache::Instance()) cache->UnloadCharacter(characterRef);
}

float LengthOf(const Engine::Clip* clip) {
    return clip ? clip->Length() : 0;
}

}  // namespace

void CharacterAnimateNode::Play(bool imm, Engine::Action onComplete) {
    Character* character = FindOrWarn(*this, characterRef);
    const auto* identifier = LoadReferenced<AnimationIdentifier>(animIdentifierRef);
    const bool knows =
        character && identifier && (character->Data()->GetAnimationData(identifier) || settings.MainClip());
    if (knows) {
        character->Play(identifier, settings, imm, Waits() ? std::exchange(onComplete, {}) : nullptr);
    } else if (character) {
        Engine::Log::Warning(Engine::Format("{0}: {1} has no animation \"{2}\"", ToText(), character->Name(),
                                            animIdentifierRef.assetGUID));
    }
    onComplete();
}

float CharacterAnimateNode::ImmediateDuration() {
    const auto* data = LoadReferenced<CharacterData>(characterRef);
    const auto* entry = data ? data->GetAnimationData(LoadReferenced<AnimationIdentifier>(animIdentifierRef)) : nullptr;
    if (!entry || settings.IsEndless()) return 0;
    const InLoopOutAnimation& clips = entry->animation;
    return LengthOf(clips.InClip()) + LengthOf(clips.LoopClip()) * float(std::max(1, settings.loops)) +
           LengthOf(clips.OutClip());
}

void CharacterBackToIdle::PlayImp(Engine::Action onComplete) {
    if (Character* character = CharactersCache::Find(characterRef, false)) character->BackToIdle();
    onComplete();
}

void CharacterChangeIdleNode::PlayImp(Engine::Action onComplete) {
    ChangeIdle(false, Assured(this, std::move(onComplete)));
}

void CharacterChangeIdleNode::ChangeIdle(bool imm, Engine::Action onComplete) {
    if (Character* character = FindOrWarn(*this, characterRef)) {
        character->OverrideIdle(LoadReferenced<CharacterIdleIdentifier>(idleIdRef), imm, std::move(onComplete));
    } else {
        onComplete();
    }
}

void CharacerMoveBaseNode::PlayImp(Engine::Action onComplete) {
    Move(false, wait ? Assured(this, std::exchange(onComplete, {})) : nullptr);
    onComplete();
}

void CharacerMoveBaseNode::Move(bool imm, Engine::Action onComplete) {
    if (imm && unload) {
        Unload(characterRef);
        return;
    }
    const Engine::Ref<Character> character = FindOrWarn(*this, characterRef);
    if (!character) {
        onComplete();
    } else if (imm) {
        character->SetPositionAndRotation(DestinationPosition(), DestinationRotation());
    } else {
        const auto arrive = [this, character, onComplete] {
            // They may have been called back meanwhile, or have left and come back anew.
            const bool isLeaving = character && character->sentAwayBy == this;
            if (isLeaving && character == CharactersCache::Find(characterRef, false)) Unload(characterRef);
            onComplete();
        };
        character->sentAwayBy = unload ? this : nullptr;
        character->MoveTo(DestinationPosition(), DestinationRotation(), speed, {this, arrive});
    }
}

void CharacterSayNode::PlayImp(Engine::Action onComplete) {
    const Character* character = CharactersCache::Find(characterRef);
    if (character && character->speechBubble) {
        character->speechBubble->Say(LocalizationManager::Instance()->GetText(textId), duration);
    }
    if (wait && duration > 0) {
        Engine::After(this, duration, std::move(onComplete));
    } else {
        onComplete();
    }
}

void CharacterSetPosition::PlayImp(Engine::Action onComplete) {
    PlayInstantlyImp();
    onComplete();
}

void CharacterSetPosition::PlayInstantlyImp() {
    Character* character = CharactersCache::Find(characterRef);
    if (character) character->SetPositionAndRotation(worldPos, worldRot);
}

void CharacterSetSkinNode::PlayImp(Engine::Action onComplete) {
    SetSkin();
    onComplete();
}

void CharacterSetSkinNode::PlayInstantlyImp() {
    if (PellwynBlackboard::Instance()->UsingFakeSaveGame()) SetSkin();
}

void CharacterSetSkinNode::SetSkin() const {
    auto* data = LoadReferenced<CharacterData>(characterRef);
    if (data) data->SetCurrentSkinData(LoadReferenced<SkinData>(skinRef));
}

void CharacterUnloadNode::PlayImp(Engine::Action onComplete) {
    PlayInstantlyImp();
    onComplete();
}

void CharacterUnloadNode::PlayInstantlyImp() {
    Unload(characterRef);
}
