/*
 * Lists the enabled listeners in the order they were switched on; the last one tells the engine
 * its place and rotation, at once and then in every late update.
 */
#include "platform/sound/SoundListener.h"

#include "platform/base/PerRun.h"
#include "platform/object/Registration.h"
#include "platform/sound/Sounds.h"

REGISTER(SoundListener)

namespace {
PerRun<std::vector<Ref<SoundListener>>> listeners;
}

void SoundListener::OnEnable() {
    listeners->push_back(this);
    Refresh();
}

void SoundListener::OnLateUpdate() { Refresh(); }

void SoundListener::OnDisable() {
    // It may stand anywhere in the list. Whoever is last afterwards takes over now, without
    // waiting for the next late update.
    std::erase(*listeners, Ref<SoundListener>(this));
    if (listeners->empty()) {
        Sounds::Engine().SetListener({});
    } else {
        listeners->back()->Refresh();
    }
}

void SoundListener::Refresh() const {
    if (listeners->empty() || listeners->back().Get() != this) return;
    Sounds::Engine().SetListener(SoundEngine::Listener{Position(), Object().Rotation()});
}
