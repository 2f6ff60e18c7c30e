#pragma once

#include <type_traits>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

// Moves its owner from state to state. The owner adds it to its own object when it is created, holds the states among
// its members, and changes with ChangeState(&state, ...), which hands over what the state's Enter wants to know.
//
// The latest change wins: a state may change again from inside Enter, Exit or Execute. One that was interrupted before
// it was entered still gets its Exit, so Exit must not rely on Enter. After ChangeState returns, touch nothing that the
// new state may have destroyed.
class FSM : public Engine::Component {
public:
    class StateI {
    public:
        virtual ~StateI() = default;
        virtual void Execute() = 0;       // every frame
        virtual void FixedExecute() = 0;  // every fixed step
        virtual void Exit() = 0;

        // The machine that it belongs to: host of its routines, owner of its subscriptions.
        Engine::Ref<FSM> fsm;
    };
    template <class... Parameters>
    class StateParamsI {
    public:
        virtual ~StateParamsI() = default;
        virtual void Enter(Parameters... parameters) = 0;
    };
    using State0ParamsI = StateParamsI<>;
    template <class T>
    using State1ParamI = StateParamsI<T>;
    template <class T0, class T1>
    using State2ParamsI = StateParamsI<T0, T1>;
    template <class T0, class T1, class T2>
    using State3ParamsI = StateParamsI<T0, T1, T2>;

    class StateBase : public StateI {
    public:
        void Execute() override {}
        void FixedExecute() override {}
        void Exit() override {}
    };
    class State : public StateBase, public State0ParamsI {
    public:
        void Enter() override {}
    };
    template <class T>
    class State1Param : public StateBase, public State1ParamI<T> {};
    template <class T0, class T1>
    class State2Params : public StateBase, public State2ParamsI<T0, T1> {};
    template <class T0, class T1, class T2>
    class State3Params : public StateBase, public State3ParamsI<T0, T1, T2> {};

    // Machine, the state that was left (none at first), the new one; before it is entered.
    Engine::Event<FSM*, StateI*, StateI*> OnStateChanged;
    StateI* currentState = nullptr;

    // None leaves the machine without a state.
    void ChangeState(std::nullptr_t) { ChangeStateBase(nullptr); }
    template <class S, class... Arguments>
    void ChangeState(S* newState, Arguments&&... arguments) {
        if (ChangeStateBase(newState)) newState->Enter(std::forward<Arguments>(arguments)...);
    }
    // Whether the new state is still the latest one and has to be entered.
    bool ChangeStateBase(StateI* newState);

    void OnUpdate() override;
    void OnFixedUpdate() override;
    void OnApplicationQuit() override { quitting = true; }
    void OnDestroy() override;

private:
    bool quitting = false;
    int stateChange = 0;  // counts the changes, to notice those made inside another

    BOOST_DESCRIBE_CLASS(FSM, (Engine::Component), (), (), ())
};
