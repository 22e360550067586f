#pragma once

#include "core/jobs/BooleanStateRequests.h"
#include "platform/object/Ref.h"

class ScreenBase;

/// Shows an overlay for as long as anybody wants it.
class ScreenOverlayRequests final : public BooleanStateRequests {
public:
    ScreenOverlayRequests(Ref<ScreenBase> overlay, ERequestField requestIdFields);
    using BooleanStateRequests::BooleanStateRequests;

    static void SetOverlayState(Ref<ScreenBase> overlay, bool wantShowing);
    static bool GetOverlayState(Ref<ScreenBase> overlay);
};
