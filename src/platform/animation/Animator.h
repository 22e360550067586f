#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "platform/animation/BoundClip.h"
#include "platform/animation/StateMachine.h"
#include "platform/object/Component.h"

/// Runs a state machine on its object: the game sets parameters, the machine decides what that looks like.
///
/// While the object is off, what is set is lost, and the machine starts afresh with it, without any reports; one that
/// keeps its state goes on where it was instead. Setting what is set already costs next to nothing.
class Animator : public Component {
public:
    /// By its name, or by the number that Id gives for it.
    struct Parameter {
        Parameter(int number) : id(number) {}
        Parameter(std::string_view name) : id(Condition::Id(name)) {}
        Parameter(const char* name) : id(Condition::Id(name)) {}
        int id;
    };
    static int Id(std::string_view name) { return Condition::Id(name); }

    void SetBool(Parameter parameter, bool value) { Set(parameter.id, value ? 1.0f : 0.0f, false); }
    void SetInt(Parameter parameter, int value) { Set(parameter.id, static_cast<float>(value), false); }
    void SetFloat(Parameter parameter, float value) { Set(parameter.id, value, false); }
    /// Holds until a transition that asks for it is taken.
    void SetTrigger(Parameter parameter);
    bool GetBool(Parameter parameter) const { return Value(parameter.id) != 0; }
    int GetInt(Parameter parameter) const { return static_cast<int>(Value(parameter.id)); }
    float GetFloat(Parameter parameter) const { return Value(parameter.id); }

    /// Starts the other machine afresh, without reports.
    void SetMachine(const Ref<StateMachine>& machine);

    // ---- what it is doing; the number of a state is the Id of its name, 0 is none

    int StateId() const { return _stateId; }
    /// The state that the present one is being blended out of.
    int LeftStateId() const { return _blendLeft > 0 ? _leftStateId : 0; }
    /// How often the clip of the state has been shown: 0.5 is its middle.
    float ClipsShown() const;

    void OnEnable() override;
    void OnDisable() override;

protected:
    using State = StateMachine::State;

    /// Of what the state shows, in seconds.
    virtual float Length(const State& state) const;
    virtual bool IsLooping(const State& state) const;
    virtual void OnStateEntered(const State& state);
    /// A share below 1 goes only that part of the way from how things are now.
    virtual void Show(const State& state, double time, float share);

private:
    template <class T>
    friend class StepList;
    struct Entry {
        int id;
        float value;
        bool isTrigger;
    };
    void Set(int id, float value, bool isTrigger);
    float Value(int id) const;
    void Reset();
    double Now() const;
    bool Step();
    bool HasEnded() const;
    bool Holds(const Condition& condition) const;
    const StateMachine::Transition* FindNext() const;
    void Enter(const std::string& name);
    /// Answers false when a report ended it.
    bool Take(const StateMachine::Transition& transition);

    Ref<StateMachine> _machine;
    bool _keepsState = false;
    /// Frozen or hurried game time does not touch it: for screens, whose coming and going everything else waits for.
    bool _isUnscaled = false;

    std::vector<Entry> _values;
    const State* _state = nullptr;
    int _stateId = 0;
    int _leftStateId = 0;
    /// Tells whether a report led to another state, or switched the object off.
    int _changes = 0;
    /// In the state's clip, through all its passes.
    double _time = 0;
    double _calledUpTo = 0;
    double _lastStep = 0;
    float _blendLeft = 0;
    std::vector<std::unique_ptr<BoundClip>> _clips;
    BoundClip* _clip = nullptr;
    bool _isListed = false;
    /// Set after the machine last looked at its parameters.
    bool _isNewsWaiting = false;

    FIELDS(Component, _machine, _keepsState, _isUnscaled)
};
