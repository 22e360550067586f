#pragma once

#include <compare>
#include <optional>
#include <string>

/// The version of the game that players see.
class AppVersionFacade {
public:
    struct Version {
        int major = 0, minor = 0;
        /// -1 when the text ends before them.
        int build = -1, revision = -1;
        auto operator<=>(const Version&) const = default;
    };

    static std::string _pAppVersionString();
    /// None unless the text is two to four numbers with points between them.
    static std::optional<Version> _pAppVersion();
};
