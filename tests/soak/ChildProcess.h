#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/io/Json.h"

/// Runs a function in a copy of this process, so that it may be killed, crash or hang. No game may be running.
class ChildProcess {
public:
    struct Ending {
        /// What ended it; 0 when the function returned.
        int signal = 0;
        /// All that it told, but for its faults.
        std::vector<Json> messages;
        /// With one of its own when it ended in any other way than by returning or by SIGKILL.
        std::vector<std::string> faults;
    };
    static Ending Run(const std::function<void()>& function);

    // For the child. What it has told arrives, whatever becomes of it.
    static void Tell(const Json& message);
    static void TellFault(const std::string& fault);
};
