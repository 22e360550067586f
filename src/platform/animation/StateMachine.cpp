#include "platform/animation/StateMachine.h"

#include "platform/base/Log.h"
#include "platform/object/Registration.h"

REGISTER(StateBehaviour)
REGISTER(StateMachine)

const StateMachine::State* StateMachine::Find(const std::string& name) const {
    const auto found = states.find(name);
    return found == states.end() ? nullptr : &found->second;
}

void StateMachine::OnLoaded() {
    const auto check = [this](const std::string& name) {
        if (!Find(name)) Log::Error("There is no state " + name, Name());
    };
    check(first);
    for (const Transition& transition : always) check(transition.to);
    for (const auto& [name, state] : states) {
        for (const Transition& transition : state.next) check(transition.to);
    }
}
