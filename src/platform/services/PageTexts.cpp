/*
 * Turns keys and product ids into words through two replaceable functions; while one is not set,
 * the key or id itself is the answer.
 */
#include "platform/services/PageTexts.h"

#include "platform/base/PerRun.h"
#include "platform/io/Placeholder.h"

namespace {
PerRun<std::function<std::string(std::string_view)>> textSource;
PerRun<std::function<PageTexts::Product(std::string_view)>> productSource;
}  // namespace

void PageTexts::UseSource(std::function<std::string(std::string_view key)> source) { *textSource = std::move(source); }

std::string PageTexts::Get(std::string_view key, std::string_view value) {
    // A text "Take {X}" with the value "10" becomes "Take 10". Without a source, the key
    // "PAGE_OFFERS_TAKE" has no "{X}", so the value does not appear.
    return FillIn(*textSource ? (*textSource)(key) : std::string(key), "{X}", value);
}

void PageTexts::UseProductSource(std::function<Product(std::string_view id)> source) {
    *productSource = std::move(source);
}

PageTexts::Product PageTexts::Of(std::string_view productId) {
    return *productSource ? (*productSource)(productId) : Product{.title = std::string(productId)};
}
