#pragma once

#include "cafe/areas/CafeAreaBase.h"
#include "platform/frame/Routine.h"

/// A building that cannot be used yet. A tap shows what it is going to be.
class LockedArea : public CafeAreaBase {
public:
    void OnPressed() override;

private:
    static constexpr float REVEAL_DELAY = 0.5f;

    Routine ShowLockedAreaScreen();
};
