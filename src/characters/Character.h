#pragma once

#include <functional>
#include <string>

#include "characters/CharacterData.h"
#include "characters/CharacterStates.h"
#include "flow/dialogs/DialogSpeaker.h"

namespace Engine {
class Renderer;
}

class SkinSetter;
class SpeechBubble;

// Somebody on the map. They are idle, play an animation or walk; the latest command wins. CharactersCache makes them.
//
// An animation that another one replaces doesn't call back, nor does anything once the character is gone: a cut-scene
// that waits for them hands over an Assured callback.
class Character : public Engine::Component, public DialogSpeaker {
public:
    using PlayRequest = AnimationPlayer::PlayRequest;

    // The story gives each newcomer their remarks and holds back their free will.
    static std::function<void(Character& newcomer)> onCreated;

    Engine::Ref<SpeechBubble> speechBubble;  // none if its template is missing
    Engine::Ref<Engine::Object> sentAwayBy;  // whoever takes them off the map when they have arrived

    CharacterData* Data() const;
    Engine::Renderer* SkinRenderer() const;
    bool IsIdle() const { return fsm->currentState == &stateIdle; }
    bool IsWalking() const { return fsm->currentState == &stateWalk; }

    // Mutters and gestures until told otherwise; without an identifier in the way of the present idle.
    void Talk(const AnimationIdentifier* animId = nullptr);
    void ShutUp(bool backToIdle);
    void BackToIdle() { fsm->ChangeState(&stateIdle); }

    // Their own animation of this name, in the manner of the request; one that they lack is the request's.
    void Play(const AnimationIdentifier* animId, PlayRequest request, bool immediate, Engine::Action onDone = {});
    void Play(const std::string& animationName, PlayRequest request, bool immediate, Engine::Action onDone = {});
    void Play(const CharacterData::AnimationData* animData, PlayRequest request, bool immediate,
              Engine::Action onDone = {});
    // Takes up another way of being idle; without an identifier the usual one.
    void OverrideIdle(const CharacterIdleIdentifier* idleId, bool immediate, Engine::Action onDone = {});

    // Gets up first, if need be. Calls back once: on arrival, or when something else is asked of them before.
    void MoveTo(Engine::Vector3 position, Engine::Quaternion rotation, float speed, Engine::Action onComplete = {});
    void SetPositionAndRotation(Engine::Vector3 position, Engine::Quaternion rotation);

    std::string SpeakerId() const override;
    std::string SpeakerName() const override;
    Engine::Colour SpeakerColour() const override;
    Engine::SceneObject* InstantiateExpression(const ExpressionIdentifier* expression) const override;
    void TakeExpression(const ExpressionIdentifier* expression) override;
    void CalmDown() override;

    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override { stateWalk.Forget(); }
    void OnDestroy() override;

private:
    friend class CharacterStateIdle;
    friend class CharacterStateAnim;
    friend class CharacterStateWalk;

    void Dress();
    void CreateSpeechBubble();
    void PlayOnce(Engine::Clip* clip, bool immediate, Engine::Action onDone);

    Engine::Ref<Engine::SceneObject> speechBubblePivot;
    Engine::Ref<Engine::SceneObject> speechBubblePrefab;  // "SpeechBubble" without one
    AssetBundleAssetReference dataRef;
    Engine::Ref<SkinSetter> skinVisuals;
    Engine::Ref<AnimationPlayer> animationPlayer;
    Engine::Ref<FSM> fsm;
    CharacterStateIdle stateIdle{*this};
    CharacterStateAnim stateAnim{*this};
    CharacterStateWalk stateWalk{*this};

    BOOST_DESCRIBE_CLASS(Character, (Engine::Component), (), (), (speechBubblePivot, speechBubblePrefab, dataRef))
};
