#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "platform/base/Enum.h"

namespace TovixEngine {

/// Splits an infix formula into its tokens.
class SimpleMathParser {
public:
    MEMBER_ENUM(EParseOptions, NONE = 0, IMPLICIT_MULTIPLICATION = 1, SINGLE_LETTER_VARIABLES = 2, ALGEBRA = 3,
                PROGRAM = 0)

    /// What the reader meets, in reading order. The texts last only for the call.
    struct Handlers {
        std::function<void(std::string_view text, float value)> onNumber;
        /// The arity is 0 for an operator between two operands and -1 for one before its operand.
        std::function<void(std::string_view text, int arity)> onOperator;
        /// The name of the function that is called; empty for a plain parenthesis.
        std::function<void(std::string_view name)> onOpenParenthesis;
        std::function<void()> onCloseParenthesis;
        std::function<void(std::string_view name)> onVariable;
        std::function<void()> onSeparator;
        /// Where reading stopped, counted without the white space that was taken out.
        std::function<void(int index)> onEnd;
    };

    /// Answers whether the whole text was read.
    static bool ParseExpression(std::string_view expr, const Handlers& handlers, EParseOptions parseOptions);

    static bool IsNumber(std::string_view str, int start, int& length, float& value);
    static bool IsOperator(std::string_view str, int start, bool isExpectingInfixOrPostfix, int& length, int& arity);
    static bool IsName(std::string_view str, int start, int& length, std::string_view& name, bool& isFunction,
                       EParseOptions options);
};

}  // namespace TovixEngine
