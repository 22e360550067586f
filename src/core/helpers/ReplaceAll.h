#pragma once

#include <string>
#include <string_view>

/// What was put in is not searched again. An empty "what" is found nowhere.
inline std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with) {
    std::string replaced;
    for (auto at = text.find(what); !what.empty() && at != text.npos; at = text.find(what)) {
        replaced.append(text.substr(0, at)).append(with);
        text.remove_prefix(at + what.size());
    }
    return replaced.append(text);
}
