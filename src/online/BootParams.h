#pragma once

#include <string>
#include <string_view>

/// Parameters with which a web page starts the game. Here there is no page, and so there are none.
class BootParams {
public:
    static std::string GetBootParam(std::string_view /*name*/, bool /*doValidate*/) { return {}; }
    /// An address as it is, or that of a file of the game.
    static std::string ValidateURL(std::string_view url);
};
