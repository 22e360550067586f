#include <benchmark/benchmark.h>

#include "core/formula/SimpleMathExpression.h"

namespace {

using TovixEngine::SimpleMathExpression;

/// What one look at a table's upgrade cost costs.
void formula_eval(benchmark::State& state) {
    const SimpleMathExpression cost(
        "TableUpgradeBaseCost * TableUpgradeCostMultiplier ^ (TableLevel - 1) * "
        "TableUpgradeMegaUpgradeMultiplier ^ (TableMegaUpgradeLevel - 1)",
        SimpleMathExpression::EParseOptions::NONE);
    int level = 0;
    const SimpleMathExpression::DNamedTokenHandler values = [&level](std::string_view name,
                                                                     SimpleMathExpression::IValueStack& stack) {
        if (name == "TableUpgradeBaseCost") {
            stack.PushValues({12.5f});
        } else if (name == "TableLevel") {
            stack.PushValues({static_cast<float>(level + 1)});
        } else if (name == "TableUpgradeCostMultiplier") {
            stack.PushValues({1.07f});
        } else if (name == "TableUpgradeMegaUpgradeMultiplier") {
            stack.PushValues({1.5f});
        } else if (name == "TableMegaUpgradeLevel") {
            stack.PushValues({static_cast<float>((level + 1) / 25 + 1)});
        } else {
            return false;
        }
        return true;
    };
    for (auto _ : state) {
        benchmark::DoNotOptimize(cost.Evaluate(values));
        level = (level + 1) % 200;
    }
}
BENCHMARK(formula_eval);

}  // namespace
