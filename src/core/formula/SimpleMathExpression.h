#pragma once

#include <functional>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/formula/SimpleMathParser.h"

namespace TovixEngine {

/// An infix formula such as "Base*Growth^(Level-1)", compiled once and evaluated as often as wanted, in single
/// precision and without allocating. Names that are not built in are asked of the caller.
///
/// A formula that cannot be read, and a name that nobody knows, throw std::runtime_error, from TryEvaluate too.
class SimpleMathExpression {
public:
    using EParseOptions = SimpleMathParser::EParseOptions;

    class IValueStack {
    public:
        virtual ~IValueStack() = default;
        /// The last value ends on top.
        virtual void PushValues(std::span<const float> values) = 0;
        void PushValues(std::initializer_list<float> values) { PushValues(std::span(values.begin(), values.size())); }
        /// Takes values off, the former top last. Answers false, and takes none, when there are too few of them.
        /// Also takes none when they do not fit, and then answers whether they would.
        virtual bool PopValues(int popCount, std::span<float> values) = 0;
    };

    /// Pushes the value of a name and answers true, or answers false when it does not know the name.
    /// As a function it pops its arguments first. Capturing two pointers at most costs no allocation.
    using DNamedTokenHandler = std::function<bool(std::string_view name, IValueStack& valueStack)>;

    SimpleMathExpression(std::string expr, EParseOptions parseOptions);

    /// False, with a result of 0, when operands are missing or left over.
    bool TryEvaluate(const DNamedTokenHandler& namedTokenHandler, float& result) const;
    /// Throws where TryEvaluate answers false.
    float Evaluate(const DNamedTokenHandler& namedTokenHandler) const;
    /// The value for the one variable "x".
    float EvaluateForX(float x) const;

    // The same for a formula that is needed once.
    static bool TryEvaluate(std::string expr, EParseOptions parseOptions, const DNamedTokenHandler& namedTokenHandler,
                            float& result);
    static float Evaluate(std::string expr, EParseOptions parseOptions, const DNamedTokenHandler& namedTokenHandler);
    static float EvaluateForX(std::string expr, float x);

private:
    class ValueStack;

    struct BuiltIn;

    /// One step of the formula in postfix order.
    struct RpnToken {
        std::string _str;
        std::optional<float> _value;
        /// None for a number, and for a name that the caller knows.
        const BuiltIn* builtIn = nullptr;
    };
    struct Operator {
        std::string_view _str;
        int _prec;
        bool _left;
    };

    /// The precedence that marks an open parenthesis or a function call among the waiting operators.
    static constexpr int OPERATOR_PRECEDENCE_OPEN_BRACKET = 10;
    static const Operator _sOperators[6];
    static const BuiltIn* FindBuiltIn(std::string_view name);

    void CreateRpn();
    bool EvaluateRpn(const DNamedTokenHandler& namedTokenHandler, float& result) const;

    std::string _expr;
    EParseOptions _parseOptions;
    std::vector<RpnToken> _rpnTokens;
};

}  // namespace TovixEngine
