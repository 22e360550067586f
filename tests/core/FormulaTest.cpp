/*
 * Checks the evaluator for formulas given as text: the values it computes, the messages of its
 * errors, its capacity and the interface for handlers. A formula is parsed into tokens that work
 * on a stack of values; a name the evaluator does not know goes to the handler, which pops its
 * arguments, pushes a result and returns true. Parsing, evaluation and unknown names fail with
 * different messages, and the tests compare their exact words.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "core/formula/SimpleMathExpression.h"

using testing::ElementsAre;
using TovixEngine::SimpleMathExpression;
using EOptions = SimpleMathExpression::EParseOptions;

namespace {

// Catches runtime_error only, so an exception of another type fails the test instead of being
// taken for a message.
std::string MessageOf(const std::function<void()>& call) {
    try {
        call();
    } catch (const std::runtime_error& error) {
        return error.what();
    }
    return "nothing thrown";
}

/// Knows "x", and "pair(a,b)", which gives the difference.
SimpleMathExpression::DNamedTokenHandler Knows(float x) {
    // Captures x by value, since the handler is used after Knows has returned.
    return [x](std::string_view name, SimpleMathExpression::IValueStack& stack) {
        if (name == "x") {
            stack.PushValues({x});
            return true;
        }
        float arguments[2];
        // Arguments arrive in the order in which they are written, so pair(7,2) is 7 - 2 = 5.
        // Returning false, for an unknown name or too few values, leads to the "Unhandled token"
        // error.
        if (name != "pair" || !stack.PopValues(2, arguments)) return false;
        stack.PushValues({arguments[0] - arguments[1]});
        return true;
    };
}

TEST(FormulaTest, Values) {
    // Some results differ from common notation. A leading minus binds tighter than the power, so
    // -2^2 is 4, while powers group from the right: 2^3^2 = 2^9 = 512. Blanks vanish even between
    // digits, which makes "2 3" the number 23. int cuts toward zero and stops at the largest int,
    // sign(0) is 1, and a missing bracket after a function's argument is tolerated. ALGEBRA allows
    // products without a sign, so "xx" is x * x, yet sin stays a function.
    const struct {
        const char* formula;
        float expected;
        EOptions options = EOptions::NONE;
        float x = 0;
    } cases[] = {
        {"1+2*3", 7},
        {"(1+2)*3", 9},
        {"8-3-2", 3},
        {"2^3^2", 512},
        {"2^-1", 0.5f},
        {"-2^2", 4},
        {"-x^2", 9, EOptions::NONE, 3},
        {"--5", 5},
        {"-(2+x)*2", -10, EOptions::NONE, 3},
        {"max(2,7)-min(2,7)", 5},
        {"max(1+1,min(9,x*2))^2", 36, EOptions::NONE, 3},
        {"atan2(1,0)", 1.5708f},
        {"int(-2.7)", -2},
        {"int(99999999999)", 2147483648.0f},
        {"sign(0)", 1},
        {"sign(-.5)", -1},
        {"abs(3-5.)", 2},
        {"2 3", 23},
        {"1 +\t2", 3},
        {"sin(0", 0},
        {"pair(7,2)*x", 45, EOptions::NONE, 9},
        {"2x", 4, EOptions::ALGEBRA, 2},
        {"3(x+1)", 9, EOptions::ALGEBRA, 2},
        {"xx", 4, EOptions::ALGEBRA, 2},
        {"x(2+1)", 6, EOptions::ALGEBRA, 2},
        {"sin(0)", 0, EOptions::ALGEBRA},
    };
    for (const auto& c : cases) {
        EXPECT_NEAR(SimpleMathExpression::Evaluate(c.formula, c.options, Knows(c.x)), c.expected, 1e-4f) << c.formula;
    }
    // Arithmetic without a finite result is not an error: the caller receives NaN or infinity and
    // has to check for it.
    EXPECT_TRUE(std::isnan(SimpleMathExpression::EvaluateForX("sqrt(-1)", 0)));
    EXPECT_TRUE(std::isinf(SimpleMathExpression::EvaluateForX("1/X", 0)));
}

TEST(FormulaTest, FailsWithTheWordsThatSayWhy) {
    // Text that cannot be split into valid tokens fails in parsing. A formula that is well formed
    // but leaves too few or too many values fails in evaluation: "min(3)" lacks one, and "1,2"
    // leaves two. A name without a handler is reported by itself, without the formula around it.
    const struct {
        const char* formula;
        const char* message;
        EOptions options = EOptions::NONE;
    } cases[] = {
        {"1+", "Failed to evaluate expression: 1+"},
        {"", "Failed to evaluate expression: "},
        {"min(3)", "Failed to evaluate expression: min(3)"},
        {"1,2", "Failed to evaluate expression: 1,2"},
        {"1%2", "Failed to parse expression: 1%2"},
        {"5#", "Failed to parse expression: 5#"},
        {"1)", "Failed to parse expression: 1)"},
        {"1+\t2", "Failed to parse expression: 1+\t2"},
        {"2x", "Failed to parse expression: 2x"},
        {"_x", "Failed to parse expression: _x", EOptions::ALGEBRA},
        {"1+foo", "Unhandled token: foo"},
        {"(1", "Unhandled token: ("},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(MessageOf([&] { SimpleMathExpression::Evaluate(c.formula, c.options, Knows(1)); }), c.message);
    }
    EXPECT_EQ(MessageOf([] { SimpleMathExpression::EvaluateForX("y", 1); }), "Unexpected variable: y");

    // Starts at 9 to show that a failed attempt sets the result to 0 and does not leave it alone.
    float result = 9;
    EXPECT_FALSE(SimpleMathExpression::TryEvaluate("1+", EOptions::NONE, {}, result));
    EXPECT_EQ(result, 0);
    // Only the failed evaluation becomes false; an unknown name still throws, even from
    // TryEvaluate.
    EXPECT_EQ(MessageOf([&] { SimpleMathExpression::TryEvaluate("1+foo", EOptions::NONE, {}, result); }),
              "Unhandled token: foo");
}

TEST(FormulaTest, TakesFormulasOfAnyLength) {
    std::string formula = "1";
    // A thousand open brackets and as many additions: 1 + 1000 = 1001. Neither nesting nor length
    // may run into a fixed limit.
    for (int i = 0; i < 1000; ++i) formula = "(" + formula;
    for (int i = 0; i < 1000; ++i) formula += "+1)";
    EXPECT_EQ(SimpleMathExpression::EvaluateForX(formula, 0), 1001);

    std::string nested = "x";  // all operands are on the stack before the first addition
    // The 200 rounds give 201 times x, so 402 for x = 2.
    for (int i = 0; i < 200; ++i) nested = "x+(" + nested + ")";
    EXPECT_EQ(SimpleMathExpression(nested, EOptions::NONE).EvaluateForX(2), 402);
}

TEST(FormulaTest, AHandlerPopsOnlyWhatIsThereAndFits) {
    std::vector<bool> answers;
    // Has one place more than the last call fills; the 0 left at the end shows that nothing is
    // written beyond the requested count.
    std::vector<float> popped(3);
    const SimpleMathExpression formula("f(1,2,3)", EOptions::NONE);
    // The calls run from left to right, as a braced list guarantees. Four values are more than the
    // stack holds and three do not fit into two places; both calls must leave the stack alone, so
    // that the last one still finds 2 and 3 on top.
    formula.Evaluate([&](std::string_view, SimpleMathExpression::IValueStack& stack) {
        answers = {stack.PopValues(4, popped), stack.PopValues(3, std::span(popped).first(2)), stack.PopValues(0, {}),
                   stack.PopValues(2, popped)};
        // Nothing has to be pushed: the 1 still on the stack is the single value that a formula
        // must leave.
        return true;
    });
    EXPECT_THAT(answers, ElementsAre(false, false, true, true));
    EXPECT_THAT(popped, ElementsAre(2, 3, 0));
}

}  // namespace
