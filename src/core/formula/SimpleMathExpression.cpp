#include "core/formula/SimpleMathExpression.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "platform/base/Maths.h"

namespace TovixEngine {

/// Holds the values of an ordinary formula in place; only a handler that pushes many, or a very long formula,
/// makes it allocate.
class SimpleMathExpression::ValueStack final : public IValueStack {
public:
    explicit ValueStack(std::size_t capacity) {
        if (capacity > _inPlace.size()) Grow(capacity);
    }

    using IValueStack::PushValues;
    void PushValues(std::span<const float> values) override {
        if (_count + values.size() > _capacity) Grow(std::max(_count + values.size(), 2 * _capacity));
        std::copy(values.begin(), values.end(), _values + _count);
        _count += values.size();
    }
    bool PopValues(int popCount, std::span<float> values) override {
        if (popCount > static_cast<int>(_count)) return false;
        if (popCount <= 0 || static_cast<std::size_t>(popCount) > values.size()) {
            return popCount <= static_cast<int>(values.size());
        }
        _count -= popCount;
        std::copy_n(_values + _count, popCount, values.begin());
        return true;
    }

    void Push(float value) {
        if (_count == _capacity) Grow(2 * _capacity);
        _values[_count++] = value;
    }
    std::size_t Count() const { return _count; }
    float& Top() { return _values[_count - 1]; }
    void Drop() { --_count; }

private:
    void Grow(std::size_t capacity) {
        std::vector<float> larger(capacity);
        std::copy_n(_values, _count, larger.begin());
        _spill = std::move(larger);
        _values = _spill.data();
        _capacity = capacity;
    }

    std::array<float, 32> _inPlace;
    std::vector<float> _spill;
    float* _values = _inPlace.data();
    std::size_t _capacity = _inPlace.size();
    std::size_t _count = 0;
};

constexpr SimpleMathExpression::Operator SimpleMathExpression::_sOperators[] = {
    {"+", 1, true}, {"-", 1, true}, {"*", 2, true}, {"/", 2, true}, {"^", 3, false}, {"~", 4, false}};

SimpleMathExpression::Action SimpleMathExpression::ActionOf(std::string_view name) {
    static constexpr std::pair<std::string_view, Action> BUILT_IN[] = {
        {"+", Action::ADD},       {"-", Action::SUBTRACT}, {"*", Action::MULTIPLY}, {"/", Action::DIVIDE},
        {"^", Action::POWER},     {"~", Action::NEGATE},   {"min", Action::MIN},    {"max", Action::MAX},
        {"atan2", Action::ATAN2}, {"abs", Action::ABS},    {"sqrt", Action::SQRT},  {"int", Action::INT},
        {"sign", Action::SIGN},   {"sin", Action::SIN},    {"cos", Action::COS},    {"tan", Action::TAN},
        {"asin", Action::ASIN},   {"acos", Action::ACOS},  {"atan", Action::ATAN}};
    for (const auto& [text, action] : BUILT_IN) {
        if (text == name) return action;
    }
    return Action::NAMED;
}

SimpleMathExpression::SimpleMathExpression(std::string expr, EParseOptions parseOptions)
    : _expr(std::move(expr)), _parseOptions(parseOptions) {
    CreateRpn();
}

void SimpleMathExpression::CreateRpn() {
    std::vector<Operator> waiting;
    bool hasStrayParenthesis = false;

    const auto output = [this](std::string_view name) {
        _rpnTokens.push_back({std::string(name), std::nullopt, ActionOf(name)});
    };
    const auto outputWaiting = [&] {
        output(waiting.back()._str);
        waiting.pop_back();
    };
    const auto isMarker = [](const Operator& entry) { return entry._prec == OPERATOR_PRECEDENCE_OPEN_BRACKET; };
    const auto outputDownToMarker = [&] {
        while (!waiting.empty() && !isMarker(waiting.back())) outputWaiting();
    };

    SimpleMathParser::Handlers handlers;
    handlers.onNumber = [&](std::string_view text, float value) {
        _rpnTokens.push_back({std::string(text), value, Action::NUMBER});
    };
    handlers.onVariable = output;
    handlers.onOperator = [&](std::string_view text, int arity) {
        const bool isPrefix = arity < 0;
        const Operator& found =
            *std::ranges::find(_sOperators, isPrefix ? std::string_view("~") : text, &Operator::_str);
        while (!isPrefix && !waiting.empty() && !isMarker(waiting.back())) {
            const Operator& top = waiting.back();
            if (top._prec < found._prec || (top._prec == found._prec && !top._left)) break;
            outputWaiting();
        }
        waiting.push_back(found);
    };
    handlers.onOpenParenthesis = [&](std::string_view name) {
        waiting.push_back({name.empty() ? std::string_view("(") : name, OPERATOR_PRECEDENCE_OPEN_BRACKET, false});
    };
    handlers.onCloseParenthesis = [&] {
        outputDownToMarker();
        if (waiting.empty()) {
            hasStrayParenthesis = true;
        } else if (waiting.back()._str == "(") {
            waiting.pop_back();
        } else {
            outputWaiting();
        }
    };
    handlers.onSeparator = outputDownToMarker;
    handlers.onEnd = [&](int) {
        while (!waiting.empty()) outputWaiting();
    };

    if (!SimpleMathParser::ParseExpression(_expr, handlers, _parseOptions) || hasStrayParenthesis) {
        throw std::runtime_error("Failed to parse expression: " + _expr);
    }
}

bool SimpleMathExpression::EvaluateRpn(const DNamedTokenHandler& namedTokenHandler, float& result) const {
    result = 0;
    ValueStack values(_rpnTokens.size());
    for (const RpnToken& token : _rpnTokens) {
        if (token.action == Action::NUMBER) {
            values.Push(*token._value);
            continue;
        }
        if (token.action == Action::NAMED) {
            if (namedTokenHandler && namedTokenHandler(token._str, values)) continue;
            throw std::runtime_error("Unhandled token: " + token._str);
        }

        const bool takesTwo = token.action < Action::NEGATE;
        if (values.Count() < (takesTwo ? 2u : 1u)) return false;
        const float b = values.Top();
        if (takesTwo) values.Drop();
        float& a = values.Top();
        switch (token.action) {
            case Action::ADD:
                a += b;
                break;
            case Action::SUBTRACT:
                a -= b;
                break;
            case Action::MULTIPLY:
                a *= b;
                break;
            case Action::DIVIDE:
                a /= b;
                break;
            case Action::POWER:
                a = std::pow(a, b);
                break;
            case Action::MIN:
                a = a < b ? a : b;
                break;
            case Action::MAX:
                a = a > b ? a : b;
                break;
            case Action::ATAN2:
                a = std::atan2(a, b);
                break;
            case Action::NEGATE:
                a = -a;
                break;
            case Action::ABS:
                a = std::abs(a);
                break;
            case Action::SQRT:
                a = std::sqrt(a);
                break;
            case Action::INT:
                a = static_cast<float>(SaturatingCast<int>(a));
                break;
            case Action::SIGN:
                a = a < 0 ? -1.0f : 1.0f;
                break;
            case Action::SIN:
                a = std::sin(a);
                break;
            case Action::COS:
                a = std::cos(a);
                break;
            case Action::TAN:
                a = std::tan(a);
                break;
            case Action::ASIN:
                a = std::asin(a);
                break;
            case Action::ACOS:
                a = std::acos(a);
                break;
            case Action::ATAN:
                a = std::atan(a);
                break;
            case Action::NUMBER:
            case Action::NAMED:
                break;
        }
    }
    if (values.Count() != 1) return false;
    result = values.Top();
    return true;
}

bool SimpleMathExpression::TryEvaluate(const DNamedTokenHandler& namedTokenHandler, float& result) const {
    return EvaluateRpn(namedTokenHandler, result);
}

float SimpleMathExpression::Evaluate(const DNamedTokenHandler& namedTokenHandler) const {
    float result = 0;
    if (!EvaluateRpn(namedTokenHandler, result)) throw std::runtime_error("Failed to evaluate expression: " + _expr);
    return result;
}

float SimpleMathExpression::EvaluateForX(float x) const {
    return Evaluate([x](std::string_view name, IValueStack& valueStack) {
        if (name != "x" && name != "X") throw std::runtime_error("Unexpected variable: " + std::string(name));
        valueStack.PushValues({x});
        return true;
    });
}

bool SimpleMathExpression::TryEvaluate(std::string expr, EParseOptions parseOptions,
                                       const DNamedTokenHandler& namedTokenHandler, float& result) {
    return SimpleMathExpression(std::move(expr), parseOptions).TryEvaluate(namedTokenHandler, result);
}

float SimpleMathExpression::Evaluate(std::string expr, EParseOptions parseOptions,
                                     const DNamedTokenHandler& namedTokenHandler) {
    return SimpleMathExpression(std::move(expr), parseOptions).Evaluate(namedTokenHandler);
}

float SimpleMathExpression::EvaluateForX(std::string expr, float x) {
    return SimpleMathExpression(std::move(expr), EParseOptions::ALGEBRA).EvaluateForX(x);
}

}  // namespace TovixEngine
