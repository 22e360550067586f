#pragma once

#include <optional>
#include <string>

/// One field of a web form.
struct FormDataEntry {
    /// A missing value is an error line, and counts as an empty one.
    FormDataEntry(std::string key, const std::optional<std::string>& value, bool doEncrypt = false);
    bool operator==(const FormDataEntry&) const = default;

    std::string key;
    std::string value;
    /// Takes part when the form is scrambled.
    bool doEncrypt;
};
