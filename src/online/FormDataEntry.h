#pragma once

#include <string>

/// One field of a web form.
struct FormDataEntry {
    std::string key;
    std::string value;
    /// Takes part when the form is scrambled.
    bool doEncrypt = false;
};
