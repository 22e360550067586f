#pragma once

#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

/// A sign in the street that offers a boost for an advert.
// TODO: the billboard itself.
class Billboard : public Component {
public:
    static inline PerRun<Event<>> _OnBillboardStart;
    static inline PerRun<Event<>> _OnBillboardEnd;
};
