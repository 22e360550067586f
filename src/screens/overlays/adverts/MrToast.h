#pragma once

#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

/// The mascot, who floats across the screen with an offer.
// TODO: the mascot itself.
class MrToast final : public Component {
public:
    static inline PerRun<Event<>> _OnPressed;
};
