#pragma once

#include <cstdint>
#include <limits>

#include "platform/base/Maths.h"

/// The one source of chance in the game. The same seed gives the same run.
class Random {
public:
    static void Seed(std::uint64_t seed);
    /// Every run of the app that begins from now on starts with this seed, not with one from the system.
    static void SeedEveryRun(std::uint64_t seed);
    /// A whole number from the first up to, but not including, the second. Equal bounds give that number.
    static int Range(int from, int below);
    /// A number between the two, both included.
    static float Range(float from, float to);
    /// A number from 0 to 1, both included.
    static float Value();
    /// A point no further than 1 from the middle, equally likely everywhere there.
    static Vec3 InSphere();
    static std::uint64_t Bits();
};

/// A generator of one's own, for whoever must not disturb the shared source. Fits the standard distributions.
class RandomGenerator {
public:
    using result_type = std::uint64_t;
    explicit RandomGenerator(std::uint64_t seed) : _state(seed) {}
    static constexpr result_type min() { return 0; }
    static constexpr result_type max() { return std::numeric_limits<result_type>::max(); }
    result_type operator()() {  // splitmix64
        std::uint64_t z = (_state += 0x9e3779b97f4a7c15);
        z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
        z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
        return z ^ (z >> 31);
    }
    /// A number in [0, 1).
    double Fraction() { return static_cast<double>((*this)() >> 11) * 0x1.0p-53; }
    int Below(int count) { return count > 0 ? static_cast<int>((*this)() % static_cast<unsigned>(count)) : 0; }

private:
    std::uint64_t _state;
};
