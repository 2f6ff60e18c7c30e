#pragma once

#include <string>

#include "sequences/SequenceBaseNode.h"
#include "services/bundles/BundleAssets.h"

// A question with two answers. The story goes on at "output" after the first, at "output2" after the second; as long as
// it was never asked, both count.
class DialogMultiOption : public SequenceBaseNode {
public:
    AssetBundleAssetReference speaker0Ref;  // asks
    AssetBundleAssetReference speaker1Ref;  // answers
    std::string question;                   // the keys of the texts
    std::string answerOptionA;
    std::string answerOptionB;
    AssetBundleAssetReference expresionAsnwerOptionARef;
    AssetBundleAssetReference expresionAsnwerOptionBRef;
    int selection = -1;

    std::span<const std::string_view> OutputPorts() const override;

protected:
    void PlayImp(Engine::Action onComplete) override;
    void IteratePorts(bool inputs, const Condition& continueCond) override;

private:
    void OnAnswered(int answer);

    BOOST_DESCRIBE_CLASS(DialogMultiOption, (SequenceBaseNode),
                         (speaker0Ref, speaker1Ref, question, answerOptionA, answerOptionB, expresionAsnwerOptionARef,
                          expresionAsnwerOptionBRef),
                         (), ())
};
