#include "platform/animation/Condition.h"

#include <cstdint>
#include <sstream>

#include "platform/object/ValueType.h"

const int Condition::ENDED = Id("ended");

int Condition::Id(std::string_view name) {
    std::uint32_t hash = 2166136261;
    for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619;
    return static_cast<int>(hash);
}

bool Condition::Term::Holds(float value) const {
    switch (test) {
        case Test::SET:
            return value != 0;
        case Test::NOT_SET:
            return value == 0;
        case Test::ABOVE:
            return value > number;
        case Test::BELOW:
            return value < number;
        case Test::EQUAL:
            return value == number;
    }
    return false;
}

namespace {
class ConditionValue final : public detail::TypedValue<Condition> {
    std::string Name() const override { return "a condition like \"Speed > 0.1 and not IsSitting\""; }
    void ReadAs(Condition& value, const Json& json, FieldReader&) const override {
        if (!json.IsText()) detail::Refuse(*this, json);
        std::vector<std::string> words;
        std::istringstream text(json.AsText());
        for (std::string word; text >> word;) words.push_back(word);

        using Test = Condition::Test;
        value.terms.clear();
        std::size_t i = 0;
        while (i < words.size()) {
            Condition::Term term;
            if (words[i] == "not") term.test = Test::NOT_SET, ++i;
            if (i == words.size() || words[i] == "and" || words[i] == "not") detail::Refuse(*this, json);
            term.parameter = Condition::Id(words[i++]);
            if (i < words.size() && words[i] != "and") {
                const auto sign = std::string_view("><=").find(words[i]);
                char* end = nullptr;
                if (i + 1 < words.size()) term.number = std::strtof(words[i + 1].c_str(), &end);
                if (words[i].size() != 1 || sign == std::string_view::npos || term.test != Test::SET || !end || *end)
                    detail::Refuse(*this, json);
                term.test = std::array{Test::ABOVE, Test::BELOW, Test::EQUAL}[sign];
                i += 2;
            }
            value.terms.push_back(term);
            if (i < words.size() && (words[i++] != "and" || i == words.size())) detail::Refuse(*this, json);
        }
    }
    std::string TextAs(const Condition& value) const override { return fmt::format("{} terms", value.terms.size()); }
};
}  // namespace

template <>
const ValueType& ValueTypeOf<Condition>() {
    static const ConditionValue type;
    return type;
}
