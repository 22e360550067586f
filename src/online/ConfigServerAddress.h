#pragma once

#include <string>

#include "platform/base/PerRun.h"

/// Where the configuration comes from, for components whose scene names no address. The game ships without one: it is
/// set by the option --server, before the first scene is loaded.
struct ConfigServerAddress {
    static inline PerRun<std::string> root;
};
