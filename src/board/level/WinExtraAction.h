#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Data {

// The bonus phase between the last goal and the victory. Each win runs a fresh copy.
class WinExtraAction : public Engine::Component {
public:
    using Finished = Engine::Callback<WinExtraAction*>;

    static inline Engine::Event<WinExtraAction*> OnStartWinExtraAction;
    static inline Engine::Event<WinExtraAction*> OnFinishWinExtraAction;

    Engine::Ref<AbstractWinCondition> WinCondition;
    Engine::Ref<AbstractLoseCondition> LoseCondition;
    Finished FinishCallback;

    // The limit whose rest a bonus may spend. None between two boards that share theirs: the next one needs it.
    static AbstractLoseCondition* SpareLimit();

    virtual void Init();
    virtual void StartActions(Finished onWinExtraActionFinishedCallback);
    virtual void DoActions(Finished callback);
    virtual void Finish(Finished callback);

private:
    BOOST_DESCRIBE_CLASS(WinExtraAction, (Engine::Component), (), (), ())
};

}  // namespace Gemvale::Core::Data
