#include "services/purchasing/GivenReceipts.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <string>

#include "platform/io/Preferences.h"
#include "platform/io/Text.h"

namespace TovixEngine::Purchasing {

namespace {
constexpr std::string_view RECEIPTS_KEY = "StoreIAPManager_Receipts";
constexpr std::size_t RECEIPTS_KEPT = 100;
}  // namespace

// A store's receipts can be long and hold any character, so their digests are kept: the newest first.

bool GivenReceipts::Contains(std::string_view receipt) {
    return !receipt.empty() && Preferences::GetText(RECEIPTS_KEY).find(Text::Md5(receipt)) != std::string::npos;
}

void GivenReceipts::Add(std::string_view receipt) {
    if (receipt.empty()) return;
    const std::string all = Text::Md5(receipt) + "," + Preferences::GetText(RECEIPTS_KEY);
    auto digests = Text::Split(all, ',');
    std::erase(digests, "");
    digests.resize(std::min(digests.size(), RECEIPTS_KEPT));
    Preferences::SetText(RECEIPTS_KEY, fmt::to_string(fmt::join(digests, ",")));
}

}  // namespace TovixEngine::Purchasing
