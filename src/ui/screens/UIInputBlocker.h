#pragma once

#include "core/jobs/Identity.h"

/// While anybody asks for it, nothing of the interface, nor anything in the world, can be pressed.
class UIInputBlocker {
public:
    static void RequestInputBlocked(bool wantBlocked, const Identity& requester, int priority);
    static bool _pIsInputBlocked();
};
