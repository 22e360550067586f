#pragma once

#include <string>
#include <string_view>

#include "platform/io/Json.h"
#include "promo/OstrevoConnect.h"

namespace KorvaneOstrevoSDK {

/// Reads the members of one model from the service's JSON. It takes every value by its text, whatever its kind.
class OstrevoModelReader {
public:
    /// Throws std::runtime_error unless the data is an object.
    explicit OstrevoModelReader(Json data);

    /// "null" for null, and empty for a missing member. Throws std::runtime_error for an enormous text.
    std::string TextOf(std::string_view key) const;
    bool FlagOf(std::string_view key) const;
    /// Of universal time. Throws std::runtime_error for what is no date.
    long long TicksOf(std::string_view key) const;
    OstrevoConnect::OstrevoRedemptionMethod RedemptionMethod() const;

private:
    Json _data;
};

}  // namespace KorvaneOstrevoSDK
