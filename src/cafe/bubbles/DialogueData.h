#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/object/DataAsset.h"

/// What people say in the café, as keys of texts. Each getter answers one line at random, in the player's language.
class DialogueData final : public DataAsset {
public:
    /// On the way to a table.
    std::optional<std::string> GetRandomCustomerResponse() const { return RandomLine(_customerResponseNodes); }
    std::optional<std::string> GetRandomPromoterQuote() const { return RandomLine(_promoterQuoteNodes); }
    /// While paying.
    std::optional<std::string> GetRandomCustomerFeedback() const { return RandomLine(_customerFeedbackNodes); }

private:
    static std::optional<std::string> RandomLine(const std::vector<std::string>& keys);

    std::vector<std::string> _customerResponseNodes, _promoterQuoteNodes, _customerFeedbackNodes;

    FIELDS(DataAsset, _customerResponseNodes, _promoterQuoteNodes, _customerFeedbackNodes)
};
