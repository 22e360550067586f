#pragma once

#include <string>
#include <utility>

namespace KorvaneOstrevoSDK {

struct OstrevoWebRequest {
    std::string Url;
    std::string Method;
    std::string Data;

    static OstrevoWebRequest Post(std::string url, std::string data) {
        return {std::move(url), "POST", std::move(data)};
    }
};

}  // namespace KorvaneOstrevoSDK
