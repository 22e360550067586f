#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "platform/base/Random.h"

namespace {
/// Gives every test the same luck, whichever tests ran before it. SEED=7 in the environment gives another.
class Seeder final : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        Random::SeedEveryRun(_seed);
        Random::Seed(_seed);
    }
    void OnTestEnd(const testing::TestInfo& test) override {
        if (test.result()->Failed()) std::printf("%s failed with SEED=%llu\n", test.name(), _seed);
    }

    static unsigned long long WantedSeed() {
        const char* seed = std::getenv("SEED");
        return seed ? std::strtoull(seed, nullptr, 10) : 1;
    }

    const unsigned long long _seed = WantedSeed();
};
}  // namespace

int main(int count, char** arguments) {
    // Tests name their files from the project's root.
    std::filesystem::current_path(SOURCE_FOLDER);
    testing::InitGoogleMock(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new Seeder);
    return RUN_ALL_TESTS();
}
