/*
 * Turns the members of one JSON object into texts, flags, ticks and a redemption method. The other
 * readers go through TextOf, so its size limit and its handling of missing and null members hold
 * for them too.
 */
#include "promo/models/OstrevoModelReader.h"

#include <stdexcept>
#include <utility>

#include <fmt/format.h>

#include "platform/io/DateTime.h"
#include "platform/io/Text.h"

namespace KorvaneOstrevoSDK {

namespace {
/// Room for twenty pages of terms. Laying out much more would hold up the game.
constexpr std::size_t MAX_TEXT_BYTES = 64 << 10;
}  // namespace

OstrevoModelReader::OstrevoModelReader(Json data) : _data(std::move(data)) {
    if (!_data.IsObject()) throw std::runtime_error("a model is no JSON object");
}

std::string OstrevoModelReader::TextOf(std::string_view key) const {
    const Json value = _data[key];
    if (!value) return {};
    std::string text = value.IsNull() ? "null" : value.ToText();
    // The limit is 64 << 10, or 65,536 bytes; a text of just that size still passes.
    if (text.size() > MAX_TEXT_BYTES) throw std::runtime_error(fmt::format("{} is too long", key));
    return text;
}

bool OstrevoModelReader::FlagOf(std::string_view key) const { return Text::IsSameWord(TextOf(key), "true"); }

long long OstrevoModelReader::TicksOf(std::string_view key) const {
    const auto time = DateTime::ParseUtc(TextOf(key));
    if (!time) throw std::runtime_error(fmt::format("{} is no date", key));
    return time->Ticks();
}

OstrevoConnect::OstrevoRedemptionMethod OstrevoModelReader::RedemptionMethod() const {
    using Method = OstrevoConnect::OstrevoRedemptionMethod;
    // A text that names no method counts as CODE, so it does not fail the whole model.
    return EnumFromText<Method>(TextOf("redemption_method")).value_or(Method::CODE);
}

}  // namespace KorvaneOstrevoSDK
