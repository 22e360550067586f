/*
 * Reads a formula from left to right and reports each piece to the caller's handlers, building no
 * result of its own. ParseExpression switches between two states, expecting an operand or
 * expecting what may follow one, and the state decides what a character such as '-' means. The
 * Is... methods test for one kind of piece at a position and hand back its length, by which the
 * loop moves on. Each way out of ParseExpression calls onEnd once, so handlers can finish their
 * work after a failure as well.
 */
#include "core/formula/SimpleMathParser.h"

#include <charconv>
#include <limits>

namespace TovixEngine {
namespace {

using EParseOptions = SimpleMathParser::EParseOptions;

bool Has(EParseOptions options, EParseOptions option) {
    return (static_cast<int>(options) & static_cast<int>(option)) != 0;
}
bool IsDigit(char c) { return c >= '0' && c <= '9'; }
// Plain ASCII ranges, so the result does not depend on the locale.
bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool IsSpace(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

/// The character at the index, or 0 past the end.
char At(std::string_view str, std::size_t index) { return index < str.size() ? str[index] : '\0'; }

float ToFloat(std::string_view digits) {
    float value = 0;
    const auto [end, error] =
        std::from_chars(digits.data(), digits.data() + digits.size(), value, std::chars_format::fixed);
    // On this error from_chars leaves the value untouched, so the limit has to be worked out from
    // the digits.
    if (error != std::errc::result_out_of_range) return value;
    // Too large, or too near to zero; only the first has anything but zeros before the point.
    const bool isNegative = digits.front() == '-';
    if (isNegative) digits.remove_prefix(1);
    // A 1 followed by 50 zeros has a nonzero digit before the point and becomes infinity;
    // 0.00...01 has none and becomes 0.
    const bool isLarge = digits.substr(0, digits.find('.')).find_first_not_of('0') != std::string_view::npos;
    const float size = isLarge ? std::numeric_limits<float>::infinity() : 0.0f;
    return isNegative ? -size : size;
}

}  // namespace

bool SimpleMathParser::IsNumber(std::string_view str, int start, int& length, float& value) {
    const std::size_t begin = start;
    std::size_t end = begin;
    // The minus belongs to the number, so callers must rule out a subtraction first.
    // ParseExpression does so by trying IsOperator before this wherever an operator may stand.
    if (At(str, end) == '-') ++end;
    bool hasDigit = false;
    bool hasPoint = false;
    for (;; ++end) {
        const char c = At(str, end);
        if (IsDigit(c)) {
            hasDigit = true;
        } else if (c == '.' && !hasPoint) {
            hasPoint = true;
        } else {
            break;
        }
    }
    // A lone "-" or "." is no number. This is how the minus of -x gets through to IsOperator.
    if (!hasDigit) return false;
    length = static_cast<int>(end - begin);
    value = ToFloat(str.substr(begin, end - begin));
    return true;
}

bool SimpleMathParser::IsOperator(std::string_view str, int start, bool isExpectingInfixOrPostfix, int& length,
                                  int& arity) {
    const char c = At(str, start);
    const std::string_view known = isExpectingInfixOrPostfix ? "+-*/^" : "-";
    if (c == '\0' || known.find(c) == std::string_view::npos) return false;
    length = 1;
    // Minus one marks a prefix operator and 0 one between two operands. CreateRpn tells them apart
    // by the sign.
    arity = isExpectingInfixOrPostfix ? 0 : -1;
    return true;
}

bool SimpleMathParser::IsName(std::string_view str, int start, int& length, std::string_view& name, bool& isFunction,
                              EParseOptions options) {
    const bool isSingleLetter = Has(options, EParseOptions::SINGLE_LETTER_VARIABLES);
    const std::size_t begin = start;
    std::size_t end = begin;
    if (!IsLetter(At(str, end)) && (At(str, end) != '_' || isSingleLetter)) return false;
    while (IsLetter(At(str, end)) || IsDigit(At(str, end)) || At(str, end) == '_') ++end;
    isFunction = At(str, end) == '(';
    if (isSingleLetter) {
        // Without a parenthesis, just the first letter is taken: xy yields x now and y on the next
        // round. Before a parenthesis the whole word stays together, so sin(x) is still a call.
        if (!isFunction) {
            end = begin + 1;
        } else if (end == begin + 1 && Has(options, EParseOptions::IMPLICIT_MULTIPLICATION)) {
            isFunction = false;  // x(2+1) is x times (2+1)
        }
    }
    // The length leaves out the parenthesis of a call; the caller steps over it.
    length = static_cast<int>(end - begin);
    name = str.substr(begin, end - begin);
    return true;
}

bool SimpleMathParser::ParseExpression(std::string_view expr, const Handlers& handlers, EParseOptions parseOptions) {
    std::string withoutSpace;
    // Copies only when there is a space to remove. The views given to handlers may then point into
    // this local copy and end with the call, and the index given to onEnd counts in the shortened
    // text.
    if (expr.find(' ') != std::string_view::npos) {
        withoutSpace = expr;
        std::erase_if(withoutSpace, IsSpace);
        expr = withoutSpace;
    }

    bool isExpectingOperand = true;
    int index = 0;
    while (index < static_cast<int>(expr.size())) {
        const char c = expr[index];
        int length = 0;
        int arity = 0;
        float value = 0;
        std::string_view name;
        bool isFunction = false;
        if (isExpectingOperand) {
            // Tried before the operators, so -2 becomes one number and not a prefix minus applied
            // to 2.
            if (IsNumber(expr, index, length, value)) {
                handlers.onNumber(expr.substr(index, length), value);
                isExpectingOperand = false;
            } else if (IsName(expr, index, length, name, isFunction, parseOptions)) {
                if (isFunction) {
                    // Still expects an operand afterwards, so a call with empty parentheses ends
                    // in failure.
                    handlers.onOpenParenthesis(name);
                    ++length;  // its parenthesis
                } else {
                    handlers.onVariable(name);
                    isExpectingOperand = false;
                }
            } else if (c == '(') {
                // The empty name tells the handler that this is grouping and not a call.
                handlers.onOpenParenthesis({});
                length = 1;
            } else if (IsOperator(expr, index, false, length, arity)) {
                // The state stays as it is, so prefix operators can follow one another, as in --x.
                handlers.onOperator(expr.substr(index, length), arity);
            } else {
                handlers.onEnd(index);
                return false;
            }
        } else {
            if (IsOperator(expr, index, true, length, arity)) {
                handlers.onOperator(expr.substr(index, length), arity);
                isExpectingOperand = true;
            } else if (c == ')') {
                // A closed group counts as an operand, so an operator may follow. Whether a
                // parenthesis was open is left to the handler.
                handlers.onCloseParenthesis();
                length = 1;
            } else if (c == ',') {
                handlers.onSeparator();
                length = 1;
                isExpectingOperand = true;
            } else if (Has(parseOptions, EParseOptions::IMPLICIT_MULTIPLICATION) &&
                       (c == '(' || IsNumber(expr, index, length, value) ||
                        IsName(expr, index, length, name, isFunction, parseOptions))) {
                handlers.onOperator("*", 0);
                // Nothing is consumed, and the length that IsNumber or IsName may have set is
                // cleared. For 2x the handlers get 2, then *, and the next round reads x as an
                // operand.
                length = 0;
                isExpectingOperand = true;
            } else {
                handlers.onEnd(index);
                return false;
            }
        }
        index += length;
    }
    // Also reached after a trailing operator: 1+ returns true here, and the missing operand shows
    // up in evaluation.
    handlers.onEnd(index);
    return true;
}

}  // namespace TovixEngine
