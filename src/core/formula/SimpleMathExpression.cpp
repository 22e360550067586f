/*
 * Turns an infix formula into postfix tokens once and then runs them on a small stack of floats.
 * The constructor calls CreateRpn, whose handlers receive the parser's events in reading order and
 * hold operators back until their operands are out. Built-in names are resolved to function
 * pointers at that point; other names stay as text for the caller's handler. EvaluateRpn walks the
 * finished tokens without changing them, and the public evaluating methods all end there.
 */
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
    // The capacity asked for is the number of tokens. A number pushes one value and a built-in
    // leaves no more than it took, so further growth can come only from a handler. Up to 32 tokens
    // stay in place.
    explicit ValueStack(std::size_t capacity) {
        if (capacity > _inPlace.size()) Grow(capacity);
    }

    using IValueStack::PushValues;
    void PushValues(std::span<const float> values) override {
        // Doubling keeps repeated pushes cheap, and the larger need wins. With 30 of 32 places
        // used, pushing 5 needs 35 and grows to 64.
        if (_count + values.size() > _capacity) Grow(std::max(_count + values.size(), 2 * _capacity));
        std::copy(values.begin(), values.end(), _values + _count);
        _count += values.size();
    }
    bool PopValues(int popCount, std::span<float> values) override {
        if (popCount > static_cast<int>(_count)) return false;
        // Nothing is taken here: a count of zero or less answers true, and a span that is too
        // small answers false.
        if (popCount <= 0 || static_cast<std::size_t>(popCount) > values.size()) {
            return popCount <= static_cast<int>(values.size());
        }
        // Values keep the order in which they were pushed: popping two from 1, 2, 3 writes 2, 3
        // and leaves 1.
        _count -= popCount;
        std::copy_n(_values + _count, popCount, values.begin());
        return true;
    }

    void Push(float value) {
        if (_count == _capacity) Grow(2 * _capacity);
        _values[_count++] = value;
    }
    std::size_t Count() const { return _count; }
    // Does not check for an empty stack, so callers must test Count first.
    float Pop() { return _values[--_count]; }

private:
    void Grow(std::size_t capacity) {
        // The old values may lie in _spill itself, so they are copied out before it is replaced.
        // Only then may _values point to the new buffer.
        std::vector<float> larger(capacity);
        std::copy_n(_values, _count, larger.begin());
        _spill = std::move(larger);
        _values = _spill.data();
        _capacity = capacity;
    }

    std::array<float, 32> _inPlace;
    std::vector<float> _spill;
    // Points at _inPlace until the first Grow and into _spill from then on. Places from _count
    // upward hold no meaningful value.
    float* _values = _inPlace.data();
    std::size_t _capacity = _inPlace.size();
    std::size_t _count = 0;
};

// Text, precedence and whether equal operators group from the left. "~" stands for the prefix
// minus and binds tightest, so -x^2 is (-x)^2, which is 9 for x = 3.
constexpr SimpleMathExpression::Operator SimpleMathExpression::_sOperators[] = {
    {"+", 1, true}, {"-", 1, true}, {"*", 2, true}, {"/", 2, true}, {"^", 3, false}, {"~", 4, false}};

/// An operator or function: of one value or of two.
struct SimpleMathExpression::BuiltIn {
    std::string_view name;
    // Each entry of the table sets exactly one of these two pointers, and Apply takes the number
    // of operands from that.
    float (*ofOne)(float a) = nullptr;
    float (*ofTwo)(float a, float b) = nullptr;

    /// Replaces its operands by the result. False when there are too few.
    bool Apply(ValueStack& values) const {
        if (values.Count() < (ofTwo ? 2u : 1u)) return false;
        // The top is the right operand, as it was pushed last: for 7-2, last is 2 and the next Pop
        // gives 7.
        const float last = values.Pop();
        values.Push(ofTwo ? ofTwo(values.Pop(), last) : ofOne(last));
        return true;
    }
};

// A name found here is not offered to the caller's handler. The comparison is case-sensitive, so
// "Min" is left to the handler.
const SimpleMathExpression::BuiltIn* SimpleMathExpression::FindBuiltIn(std::string_view name) {
    // Static, because the tokens keep pointers to these entries for as long as the expression
    // lives.
    static constexpr BuiltIn ALL[] = {
        {.name = "+", .ofTwo = [](float a, float b) { return a + b; }},
        {.name = "-", .ofTwo = [](float a, float b) { return a - b; }},
        {.name = "*", .ofTwo = [](float a, float b) { return a * b; }},
        {.name = "/", .ofTwo = [](float a, float b) { return a / b; }},
        {.name = "^", .ofTwo = [](float a, float b) { return std::pow(a, b); }},
        {.name = "min", .ofTwo = [](float a, float b) { return a < b ? a : b; }},
        {.name = "max", .ofTwo = [](float a, float b) { return a > b ? a : b; }},
        {.name = "atan2", .ofTwo = [](float a, float b) { return std::atan2(a, b); }},
        {.name = "~", .ofOne = [](float a) { return -a; }},
        {.name = "abs", .ofOne = [](float a) { return std::abs(a); }},
        {.name = "sqrt", .ofOne = [](float a) { return std::sqrt(a); }},
        {.name = "int", .ofOne = [](float a) { return static_cast<float>(SaturatingCast<int>(a)); }},
        {.name = "sign", .ofOne = [](float a) { return a < 0 ? -1.0f : 1.0f; }},
        {.name = "sin", .ofOne = [](float a) { return std::sin(a); }},
        {.name = "cos", .ofOne = [](float a) { return std::cos(a); }},
        {.name = "tan", .ofOne = [](float a) { return std::tan(a); }},
        {.name = "asin", .ofOne = [](float a) { return std::asin(a); }},
        {.name = "acos", .ofOne = [](float a) { return std::acos(a); }},
        {.name = "atan", .ofOne = [](float a) { return std::atan(a); }},
    };
    const auto found = std::ranges::find(ALL, name, &BuiltIn::name);
    return found == std::end(ALL) ? nullptr : found;
}

SimpleMathExpression::SimpleMathExpression(std::string expr, EParseOptions parseOptions)
    : _expr(std::move(expr)), _parseOptions(parseOptions) {
    CreateRpn();
}

// Converts with a stack of waiting operators. Base*Growth^(Level-1) becomes Base Growth Level 1 -
// ^ *, so each operator finds its operands already on the value stack.
void SimpleMathExpression::CreateRpn() {
    // A waiting function name is a view into text that the parser may own, so it must be output
    // before ParseExpression returns. onEnd sees to that by emptying the stack.
    std::vector<Operator> waiting;
    bool hasStrayParenthesis = false;

    const auto output = [this](std::string_view name) {
        _rpnTokens.push_back({std::string(name), std::nullopt, FindBuiltIn(name)});
    };
    const auto outputWaiting = [&] {
        output(waiting.back()._str);
        waiting.pop_back();
    };
    // Markers have the highest precedence number, 10, so this test must come before any
    // comparison. Otherwise the + in 2*(3+4) would push the parenthesis out.
    const auto isMarker = [](const Operator& entry) { return entry._prec == OPERATOR_PRECEDENCE_OPEN_BRACKET; };
    const auto outputDownToMarker = [&] {
        while (!waiting.empty() && !isMarker(waiting.back())) outputWaiting();
    };

    SimpleMathParser::Handlers handlers;
    handlers.onNumber = [&](std::string_view text, float value) { _rpnTokens.push_back({std::string(text), value}); };
    handlers.onVariable = output;
    handlers.onOperator = [&](std::string_view text, int arity) {
        const bool isPrefix = arity < 0;
        // The search result is used without a check. It relies on the parser reporting only
        // operators from the table, so a new operator there needs an entry here and in
        // FindBuiltIn.
        const Operator& found =
            *std::ranges::find(_sOperators, isPrefix ? std::string_view("~") : text, &Operator::_str);
        while (!isPrefix && !waiting.empty() && !isMarker(waiting.back())) {
            const Operator& top = waiting.back();
            // An equal operator goes out first only if it groups from the left. So 10-4-3 is
            // (10-4)-3 = 3, while 2^3^2 keeps the first ^ waiting and gives 2^9 = 512.
            if (top._prec < found._prec || (top._prec == found._prec && !top._left)) break;
            outputWaiting();
        }
        waiting.push_back(found);
    };
    handlers.onOpenParenthesis = [&](std::string_view name) {
        // A function's marker carries its name, so that the closing parenthesis can tell a call
        // from plain grouping.
        waiting.push_back({name.empty() ? std::string_view("(") : name, OPERATOR_PRECEDENCE_OPEN_BRACKET, false});
    };
    handlers.onCloseParenthesis = [&] {
        outputDownToMarker();
        if (waiting.empty()) {
            // Handlers return nothing, so the error is noted here and raised after the parse.
            hasStrayParenthesis = true;
        } else if (waiting.back()._str == "(") {
            waiting.pop_back();
        } else {
            // The name follows its arguments: max(1+2,3) becomes 1 2 + 3 max.
            outputWaiting();
        }
    };
    // Completes the argument before the comma but leaves the call's marker in place for the next
    // one.
    handlers.onSeparator = outputDownToMarker;
    handlers.onEnd = [&](int) {
        while (!waiting.empty()) outputWaiting();
    };

    // The parse must stand first in this condition, since it is what sets the flag.
    if (!SimpleMathParser::ParseExpression(_expr, handlers, _parseOptions) || hasStrayParenthesis) {
        throw std::runtime_error("Failed to parse expression: " + _expr);
    }
}

bool SimpleMathExpression::EvaluateRpn(const DNamedTokenHandler& namedTokenHandler, float& result) const {
    // Set before anything can fail, so the caller reads 0 after a false answer.
    result = 0;
    ValueStack values(_rpnTokens.size());
    for (const RpnToken& token : _rpnTokens) {
        if (token._value) {
            values.Push(*token._value);
        } else if (token.builtIn) {
            if (!token.builtIn->Apply(values)) return false;
        } else if (!namedTokenHandler || !namedTokenHandler(token._str, values)) {
            throw std::runtime_error("Unhandled token: " + token._str);
        }
    }
    // An empty formula ends with no value. Arguments too many are noticed here too: max(1,2,3)
    // leaves 1 and 3.
    if (values.Count() != 1) return false;
    result = values.Pop();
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
        // Throws instead of answering false, so that the message speaks of a variable and not of
        // an unhandled token.
        if (name != "x" && name != "X") throw std::runtime_error("Unexpected variable: " + std::string(name));
        valueStack.PushValues({x});
        return true;
    });
}

bool SimpleMathExpression::TryEvaluate(std::string expr, EParseOptions parseOptions,
                                       const DNamedTokenHandler& namedTokenHandler, float& result) {
    return SimpleMathExpression(std::move(expr), parseOptions).TryEvaluate(namedTokenHandler, result);
}

// Compiles the formula again on each call. For repeated evaluation, keep an object instead.
float SimpleMathExpression::Evaluate(std::string expr, EParseOptions parseOptions,
                                     const DNamedTokenHandler& namedTokenHandler) {
    return SimpleMathExpression(std::move(expr), parseOptions).Evaluate(namedTokenHandler);
}

float SimpleMathExpression::EvaluateForX(std::string expr, float x) {
    return SimpleMathExpression(std::move(expr), EParseOptions::ALGEBRA).EvaluateForX(x);
}

}  // namespace TovixEngine
