/*
 * Takes a component through creation, switching on, starting and switching off. Flags record each
 * step and are set before its hook runs, so a hook that calls back in finds the new state.
 * ObjectRegistry drives most steps; SetEnabled can switch directly.
 */
#include "platform/object/Component.h"

#include "platform/frame/Routine.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"

REGISTER(Component)
REGISTER(DataAsset)

Component::~Component() = default;

const std::string& Component::Name() const { return _object->Name(); }

std::string Component::Description() const {
    return (_object ? _object->Path() + "/" : "") + ShortTypeName(typeid(*this));
}

Vec3 Component::Position() const { return _object->Position(); }
void Component::SetPosition(Vec3 position) { _object->SetPosition(position); }

void Component::SetEnabled(bool isEnabled) {
    if (_isEnabled == isEnabled) return;
    _isEnabled = isEnabled;
    // A component not yet created is left to ObjectRegistry::Activate, which runs OnCreate before
    // switching it on.
    if (isEnabled && _isCreated && !_isMarked && _object->IsActiveInScene()) SwitchOn();
    if (!isEnabled && _isOn) SwitchOff();
}

Routine Component::StartRoutine(Routine routine) {
    Routines::Current().Start(*this, routine);
    return routine;
}

void Component::StopAllRoutines() { Routines::Current().StopAllOf(*this); }

void Component::Create() {
    _isCreated = true;
    Guarded(*this, [&] { OnCreate(); });
}

void Component::SwitchOn() {
    if (_isOn) return;
    _isOn = true;
    ObjectRegistry& world = ObjectRegistry::Current();
    for (int hook = 0; hook < static_cast<int>(Hook::COUNT); ++hook) {
        if (_traits->Has(static_cast<Hook>(hook))) world.List(static_cast<Hook>(hook)).Add(*this);
    }
    // Switching off and on again before the start queues it twice; EnsureStarted passes over the
    // second entry.
    if (!_isStarted) world._starts.push_back(*this);
    Guarded(*this, [&] { OnEnable(); });
}

void Component::SwitchOff() {
    if (!_isOn) return;
    _isOn = false;
    LeaveHookLists();
    Guarded(*this, [&] { OnDisable(); });
}

void Component::LeaveHookLists() {
    for (int hook = 0; hook < static_cast<int>(Hook::COUNT); ++hook) {
        // Place 0 means not listed, so calling this again after Mark has done it changes nothing.
        if (_places[static_cast<std::size_t>(hook)])
            ObjectRegistry::Current().List(static_cast<Hook>(hook)).Remove(*this);
    }
}

void Component::EnsureStarted() {
    // One that is off stays unstarted, and its next SwitchOn queues it again.
    if (_isStarted || !_isOn || _isMarked) return;
    _isStarted = true;
    Guarded(*this, [&] { OnStart(); });
}
