/*
 * Times one evaluation of an upgrade cost formula and counts the heap allocations made along the
 * way. The formula is parsed once, ahead of the loop, and its names are answered by a handler
 * during evaluation. The replaced operator new counts for the whole program, so the benchmark
 * compares the counter before and after its loop.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "core/formula/SimpleMathExpression.h"

namespace {
std::size_t allocations = 0;
}

// Memory comes from malloc, so both forms of delete have to give it back with free.
[[gnu::noinline]] void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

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
            // Integer division makes a step of every 25 levels: level 23 gives 24 / 25 + 1 = 1,
            // level 24 gives 2, and the highest, 199, gives 9.
            stack.PushValues({static_cast<float>((level + 1) / 25 + 1)});
        } else {
            return false;
        }
        return true;
    };
    // Read after the parsing, which therefore stays out of the count. The counter shows the sum
    // over all iterations.
    const std::size_t allocationsBefore = allocations;
    for (auto _ : state) {
        benchmark::DoNotOptimize(cost.Evaluate(values));
        level = (level + 1) % 200;
    }
    state.counters["allocations"] = static_cast<double>(allocations - allocationsBefore);
}
BENCHMARK(formula_eval);

}  // namespace
