#pragma once

#include <string>

#include "characters/animation/AnimateNodeBase.h"

// The nodes with which the story commands its people. Whoever isn't on the map yet is brought there. None of them
// waits for ever: what can't be done, or is interrupted, counts as done.

// A gesture.
class CharacterAnimateNode : public AnimateNodeBase {
public:
    AssetBundleAssetReference characterRef;
    AssetBundleAssetReference animIdentifierRef;

    float ImmediateDuration() override;

protected:
    bool ShouldPlayInstanly() const override { return false; }
    void Play(bool imm, Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(CharacterAnimateNode, (AnimateNodeBase), (characterRef, animIdentifierRef), (), ())
};

// Ends whatever they are doing, if they are there.
class CharacterBackToIdle : public SequenceBaseNode {
public:
    AssetBundleAssetReference characterRef;

protected:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(CharacterBackToIdle, (SequenceBaseNode), (characterRef), (), ())
};

// Sitting down, getting up.
class CharacterChangeIdleNode : public SequenceBaseNode {
public:
    AssetBundleAssetReference characterRef;
    AssetBundleAssetReference idleIdRef;  // empty for the usual idle

protected:
    void PlayImp(Engine::Action onComplete) override;
    void PlayInstantlyImp() override { ChangeIdle(true, {}); }

private:
    void ChangeIdle(bool imm, Engine::Action onComplete);

    BOOST_DESCRIBE_CLASS(CharacterChangeIdleNode, (SequenceBaseNode), (characterRef, idleIdRef), (), ())
};

// Base of the nodes that let somebody walk.
class CharacerMoveBaseNode : public SequenceBaseNode {
public:
    AssetBundleAssetReference characterRef;
    bool wait = true;
    float speed = 0;      // 0 is their own
    bool unload = false;  // they leave the map when they are there

protected:
    virtual Engine::Vector3 DestinationPosition() const = 0;
    virtual Engine::Quaternion DestinationRotation() const = 0;

    void PlayImp(Engine::Action onComplete) override;
    void PlayInstantlyImp() override { Move(true, {}); }

private:
    void Move(bool imm, Engine::Action onComplete);

    BOOST_DESCRIBE_CLASS(CharacerMoveBaseNode, (SequenceBaseNode), (characterRef, wait, speed, unload), (), ())
};

// A walk to a point of the map.
class CharacterMoveTo : public CharacerMoveBaseNode {
public:
    Engine::Vector3 worldPos{0, 0, 0};
    Engine::Quaternion worldRot{1, 0, 0, 0};

protected:
    Engine::Vector3 DestinationPosition() const override { return worldPos; }
    Engine::Quaternion DestinationRotation() const override { return worldRot; }

    BOOST_DESCRIBE_CLASS(CharacterMoveTo, (CharacerMoveBaseNode), (worldPos, worldRot), (), ())
};

// A line in their speech bubble.
class CharacterSayNode : public SequenceBaseNode {
public:
    AssetBundleAssetReference characterRef;
    float duration = 3;
    std::string textId;
    bool wait = false;

    float ImmediateDuration() override { return wait ? duration : 0; }

protected:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(CharacterSayNode, (SequenceBaseNode), (characterRef, duration, textId, wait), (), ())
};

// Puts them somewhere at once, standing.
class CharacterSetPosition : public SequenceBaseNode {
public:
    AssetBundleAssetReference characterRef;
    Engine::Vector3 worldPos{0, 0, 0};
    Engine::Quaternion worldRot{1, 0, 0, 0};

protected:
    void PlayImp(Engine::Action onComplete) override;
    void PlayInstantlyImp() override;

    BOOST_DESCRIBE_CLASS(CharacterSetPosition, (SequenceBaseNode), (characterRef, worldPos, worldRot), (), ())
};

// Another outfit. A replay leaves alone what is in the save game: the player may have chosen since.
class CharacterSetSkinNode : public SequenceBaseNode {
public:
    AssetBundleAssetReference characterRef;
    AssetBundleAssetReference skinRef;

protected:
    void PlayImp(Engine::Action onComplete) override;
    void PlayInstantlyImp() override;
    void SimulateImp() override { PlayInstantlyImp(); }

private:
    void SetSkin() const;

    BOOST_DESCRIBE_CLASS(CharacterSetSkinNode, (SequenceBaseNode), (characterRef, skinRef), (), ())
};

// Takes them off the map.
class CharacterUnloadNode : public SequenceBaseNode {
public:
    AssetBundleAssetReference characterRef;

protected:
    void PlayImp(Engine::Action onComplete) override;
    void PlayInstantlyImp() override;

    BOOST_DESCRIBE_CLASS(CharacterUnloadNode, (SequenceBaseNode), (characterRef), (), ())
};
