/*
 * Moves animators from state to state in the animation phase of the frame. Being enabled, a new
 * machine or a changed parameter puts an animator on the running list; Step then advances the
 * time, calls the clip's events, takes the transitions that hold, shows the result and answers
 * whether there is more to do. Events and reports run code that may change or reset the animator
 * in the middle of a step. _changes counts entries and resets, and is compared after such calls
 * before the step goes on with the state it knew.
 */
#include "platform/animation/Animator.h"

#include <algorithm>
#include <utility>

#include "platform/animation/StepList.h"
#include "platform/base/PerRun.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"

REGISTER(Animator)

namespace {
PerRun<StepList<Animator>> runningAnimators;
const FrameStep animatorStep(
    App::Phase::ANIMATION, [] { runningAnimators->Run(); }, 1);
}  // namespace

// ---- parameters

float Animator::Value(int id) const {
    const auto found = std::ranges::find(_values, id, &Entry::id);
    return found == _values.end() ? 0 : found->value;
}

void Animator::Set(int id, float value, bool isTrigger) {
    if (!_keepsState && !Object().IsActiveInScene()) return;
    auto found = std::ranges::find(_values, id, &Entry::id);
    if (found == _values.end()) found = _values.insert(found, {id, 0, isTrigger});
    if (found->value == value) return;
    found->value = value;
    _isNewsWaiting = true;
    if (Object().IsActiveInScene()) runningAnimators->Add(*this);
}

void Animator::SetTrigger(Parameter parameter) {
    // Even an animator that keeps its state loses a trigger set while its object is off; Set alone
    // would store it.
    if (Object().IsActiveInScene()) Set(parameter.id, 1, true);
}

// ---- life

void Animator::SetMachine(const Ref<StateMachine>& machine) {
    if (_machine == machine) return;
    _machine = machine;
    Reset();
    if (IsActiveAndEnabled()) runningAnimators->Add(*this);
}

void Animator::OnEnable() {
    Component::OnEnable();
    // Time spent switched off must not count as passed in the next step.
    _lastStep = Now();
    runningAnimators->Add(*this);
}

void Animator::OnDisable() {
    if (!_keepsState) Reset();
    Component::OnDisable();
}

void Animator::Reset() {
    ++_changes;
    _values.clear();
    _state = nullptr;
    _stateId = _leftStateId = 0;
    _blendLeft = 0;
    _clip = nullptr;
}

double Animator::Now() const { return _isUnscaled ? Clock::UnscaledTime() : Clock::Time(); }

bool Animator::Step() {
    if (!IsActiveAndEnabled() || !_machine) return false;
    // Cleared before the parameters are read: what an event or report changes later in this step
    // raises it again and earns another step.
    _isNewsWaiting = false;
    const double now = Now();
    auto passed = static_cast<float>(now - std::exchange(_lastStep, now));
    const bool isFresh = !_state;
    if (isFresh) {
        Enter(_machine->first);
        if (!_state) return false;
    } else {
        _time += passed * _state->speed * (_state->speedBy.empty() ? 1 : Value(Id(_state->speedBy)));
    }

    const int changes = _changes;
    // A clip that does not loop stops at its end: with length 1 and time 1.03, events are called
    // up to 1, and later steps find none after it.
    const double shown = HasEnded() && !IsLooping(*_state) ? Length(*_state) : _time;
    if (_clip && !_clip->CallEvents(std::exchange(_calledUpTo, shown), shown, [&] { return _changes == changes; }))
        return true;
    // States that show nothing are passed through at once. A ring of them must not hold up the frame.
    for (int i = 0; i < 8; ++i) {
        const StateMachine::Transition* next = FindNext();
        if (!next) break;
        // The next state may leave alone what this one moved: it must have arrived.
        if (HasEnded() && !IsLooping(*_state)) Show(*_state, _time, 1);
        // The time that passed belonged to the state just left, so a blend into the new one begins
        // with a share of 0.
        passed = 0;
        if (!Take(*next)) return true;
    }

    // What it looked like before it was switched off is nothing to blend from.
    if (isFresh) _blendLeft = 0;
    // The share is of the way still left, which keeps the blend even: with 0.4 seconds left and
    // steps of 0.1 it is 1/4, 1/3, 1/2 and 1, each time a quarter of the whole way to a target at
    // rest.
    const float share = _blendLeft > 0 ? std::min(passed / _blendLeft, 1.0f) : 1;
    _blendLeft = std::max(_blendLeft - passed, 0.0f);
    Show(*_state, _time, share);
    return _isNewsWaiting || _blendLeft > 0 || !HasEnded() || IsLooping(*_state);
}

// ---- states

bool Animator::HasEnded() const { return _time >= Length(*_state) - 1e-6; }

float Animator::ClipsShown() const {
    const float length = _state ? Length(*_state) : 0;
    return length > 0 ? static_cast<float>(_time / length) : 0;
}

bool Animator::Holds(const Condition& condition) const {
    return std::ranges::all_of(condition.terms, [this](const Condition::Term& term) {
        return term.Holds(term.parameter == Condition::ENDED ? (HasEnded() ? 1.0f : 0.0f) : Value(term.parameter));
    });
}

const StateMachine::Transition* Animator::FindNext() const {
    const auto isTrigger = [this](const Condition::Term& term) {
        const auto value = std::ranges::find(_values, term.parameter, &Entry::id);
        return value != _values.end() && value->isTrigger;
    };
    const bool isFree = !_state->finishes || HasEnded();
    for (const StateMachine::Transition& transition : _machine->always) {
        if (!Holds(transition.when)) continue;
        // A trigger cuts in even on a state that has to finish first, and may enter the present
        // state again.
        if (std::ranges::any_of(transition.when.terms, isTrigger)) return &transition;
        // The present state is already the one asked for. Later entries of this list are not
        // tried; only the state's own transitions remain.
        if (_machine->Find(transition.to) == _state) break;
        if (isFree) return &transition;
    }
    for (const StateMachine::Transition& transition : _state->next) {
        if (Holds(transition.when)) return &transition;
    }
    return nullptr;
}

void Animator::Enter(const std::string& name) {
    const State* state = _machine->Find(name);
    if (!state) return;
    ++_changes;
    _state = state;
    _leftStateId = std::exchange(_stateId, Id(name));
    _time = state->start * (state->startBy.empty() ? 1 : Value(Id(state->startBy)));
    // Events are called strictly after this moment, so -1 lets one at 0 through. A state that
    // starts at 0.5 skips the events up to and including 0.5.
    _calledUpTo = _time > 0 ? _time : -1;
    OnStateEntered(*state);
}

bool Animator::Take(const StateMachine::Transition& transition) {
    const State& left = *_state;
    for (const Condition::Term& term : transition.when.terms) {
        const auto value = std::ranges::find(_values, term.parameter, &Entry::id);
        // Used up before the exit reports, so a trigger that a report sets again holds for the
        // next transition.
        if (value != _values.end() && value->isTrigger) value->value = 0;
    }
    Enter(transition.to);
    _blendLeft = transition.blend.value_or(_machine->blend);
    const int changes = _changes;
    for (const Ref<StateBehaviour>& behaviour : left.behaviours) {
        if (behaviour) Guarded(*this, [&] { behaviour->OnStateExit(*this); });
        if (_changes != changes) return false;
    }
    return true;
}

// ---- what states show

float Animator::Length(const State& state) const { return state.clip ? state.clip->length : 0; }

bool Animator::IsLooping(const State& state) const { return state.clip && state.clip->loop; }

void Animator::OnStateEntered(const State& state) {
    _clip = nullptr;
    if (!state.clip) return;
    const auto known =
        std::ranges::find_if(_clips, [&](const auto& clip) { return &clip->GetClip() == state.clip.Get(); });
    if (known == _clips.end()) {
        // Binding looks up the targets by name, so it is done once for each clip and shared by the
        // states that show it.
        _clips.push_back(std::make_unique<BoundClip>(*state.clip, Object()));
        _clip = _clips.back().get();
    } else {
        _clip = known->get();
    }
}

void Animator::Show(const State& state, double time, float share) {
    if (_clip) _clip->Show(state.clip->TimeAt(time), share);
}
