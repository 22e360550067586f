/*
 * Draws every shared random number from one generator that is made on first use in each run. All
 * the other methods build on Bits, so each draw moves the same sequence on, and an extra one
 * changes what follows.
 */
#include "platform/base/Random.h"

#include <optional>
#include <random>

#include "platform/base/PerRun.h"

namespace {
// Kept outside the per-run state so that it outlasts the end of a run.
std::optional<std::uint64_t> seedOfEveryRun;

std::uint64_t SystemSeed() { return (std::uint64_t(std::random_device{}()) << 32) ^ std::random_device{}(); }

struct Source {
    RandomGenerator generator{seedOfEveryRun ? *seedOfEveryRun : SystemSeed()};
};
PerRun<Source> source;
}  // namespace

void Random::Seed(std::uint64_t seed) { source->generator = RandomGenerator(seed); }

void Random::SeedEveryRun(std::uint64_t seed) { seedOfEveryRun = seed; }

std::uint64_t Random::Bits() { return source->generator(); }

int Random::Range(int from, int below) {
    if (from == below) return from;
    // Range(5, 2) becomes Range(3, 6), which gives 3, 4 or 5.
    if (from > below) return Range(below + 1, from + 1);  // counts down: "from" included, "below" not
    const std::uint64_t count = static_cast<std::uint64_t>(std::int64_t(below) - from);
    return static_cast<int>(from + static_cast<std::int64_t>(Bits() % count));
}

// Takes the top 24 bits, which a float holds exactly; all ones divide to exactly 1.
float Random::Value() { return static_cast<float>(Bits() >> 40) / static_cast<float>((1u << 24) - 1); }

Vec3 Random::InSphere() {
    Vec3 point;
    // Points in the corners of the cube are thrown away and drawn again, which keeps the spread
    // even.
    do {
        const float x = Range(-1.0f, 1.0f), y = Range(-1.0f, 1.0f), z = Range(-1.0f, 1.0f);
        point = {x, y, z};
    } while (glm::dot(point, point) > 1);
    return point;
}

float Random::Range(float from, float to) { return from + (to - from) * Value(); }
