#include "ui/sound/AudioListenerPriority.h"

#include <algorithm>

#include "platform/object/Registration.h"

REGISTER(AudioListenerPriority)

void AudioListenerPriority::RegisterInstance(AudioListenerPriority& instance) {
    if (std::ranges::find(*_instances, Ref<AudioListenerPriority>(instance)) == _instances->end())
        _instances->push_back(instance);
}

void AudioListenerPriority::UnregisterInstance(AudioListenerPriority& instance) {
    std::erase(*_instances, Ref<AudioListenerPriority>(instance));
}

void AudioListenerPriority::RefreshEnabledInstance() {
    if (_noRefreshCounter > 0) return;
    Ref<AudioListenerPriority> chosen;
    for (const Ref<AudioListenerPriority>& instance : *_instances) {
        if (!instance || !instance->IsActiveAndEnabled()) continue;
        if (!chosen || instance->_priority > chosen->_priority) chosen = instance;
    }
    // Switching a listener may bring us here again.
    ++*_noRefreshCounter;
    for (const Ref<AudioListenerPriority>& instance : std::vector(*_instances)) {
        if (instance) instance->SetListenerEnabled(instance == chosen);
    }
    --*_noRefreshCounter;
}

void AudioListenerPriority::SetListenerEnabled(bool isEnabled) {
    if (_listener) _listener->SetEnabled(isEnabled);
}

void AudioListenerPriority::OnCreate() {
    Component::OnCreate();
    _listener = Get<SoundListener>();
    RegisterInstance(*this);
}

void AudioListenerPriority::OnEnable() {
    Component::OnEnable();
    RefreshEnabledInstance();
}

void AudioListenerPriority::OnDisable() {
    RefreshEnabledInstance();
    Component::OnDisable();
}

void AudioListenerPriority::OnDestroy() {
    UnregisterInstance(*this);
    Component::OnDestroy();
}
