#pragma once

#include <vector>

#include "platform/base/PerRun.h"
#include "platform/sound/SoundListener.h"

/// Stands beside a listener. Of all listeners with one, only that of the highest priority is switched on.
class AudioListenerPriority final : public Component {
public:
    static void RegisterInstance(AudioListenerPriority& instance);
    static void UnregisterInstance(AudioListenerPriority& instance);
    /// Among equals, the one registered first wins.
    static void RefreshEnabledInstance();

    void SetListenerEnabled(bool isEnabled);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    static inline PerRun<std::vector<Ref<AudioListenerPriority>>> _instances;
    static inline PerRun<int> _noRefreshCounter;

    int _priority = 0;
    Ref<SoundListener> _listener;

    FIELDS(Component, _priority)
};
