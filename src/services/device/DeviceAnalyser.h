#pragma once

#include <span>

/// Scores the device by its processors and memory, against devices whose speed is known.
class DeviceAnalyser {
public:
    struct Benchmark {
        int _benchmarkScore;
        int _numProcessors;
        /// In megabytes.
        int _systemMemory;
        int _graphicsMemory;
    };
    /// From the weakest device to the strongest.
    static constexpr Benchmark ANDROID_BENCHMARKS[] = {{250, 2, 500, 128}, {500, 4, 2000, 512}, {1000, 8, 3000, 1024}};
    static constexpr Benchmark IOS_BENCHMARKS[] = {{250, 1, 500, 128}, {1000, 2, 1000, 250}};

    /// An empty table leaves the scores as they are.
    void CalculateScores(std::span<const Benchmark> benchmarks = ANDROID_BENCHMARKS);

    /// The mean of the other three.
    float _pOverallScore() const { return _overallScore; }
    float _pProcessorScore() const { return _processorScore; }
    float _pRAMScore() const { return _ramScore; }
    float _pGraphicsRAMScore() const { return _graphicsRamScore; }

private:
    static float Score(int value, std::span<const Benchmark> benchmarks, int Benchmark::*measure);

    float _overallScore = 0;
    float _processorScore = 0;
    float _ramScore = 0;
    float _graphicsRamScore = 0;
};
