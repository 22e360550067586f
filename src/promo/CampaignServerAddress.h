#pragma once

#include <string>

#include "platform/base/PerRun.h"

/// The campaign service, for a connection whose scene names no host. The game ships without one: it is set by the
/// option --campaigns, before the first scene is loaded.
struct CampaignServerAddress {
    static inline PerRun<std::string> host;
};
