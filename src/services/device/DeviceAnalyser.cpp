#include "services/device/DeviceAnalyser.h"

#include "platform/services/Device.h"

void DeviceAnalyser::CalculateScores(std::span<const Benchmark> benchmarks) {
    if (benchmarks.empty()) return;
    const Device& device = Device::Current();
    _processorScore = Score(device.processors, benchmarks, &Benchmark::_numProcessors);
    _ramScore = Score(device.memory, benchmarks, &Benchmark::_systemMemory);
    _graphicsRamScore = Score(device.graphicsMemory, benchmarks, &Benchmark::_graphicsMemory);
    _overallScore = (_processorScore + _ramScore + _graphicsRamScore) / 3;
}

// A straight line from nothing to the first row and from row to row; beyond the last one, in proportion to it.
float DeviceAnalyser::Score(int value, std::span<const Benchmark> benchmarks, int Benchmark::*measure) {
    Benchmark below{};
    for (const Benchmark& row : benchmarks) {
        if (value <= row.*measure) {
            const float share =
                static_cast<float>(value - below.*measure) / static_cast<float>(row.*measure - below.*measure);
            return static_cast<float>(below._benchmarkScore) +
                   share * static_cast<float>(row._benchmarkScore - below._benchmarkScore);
        }
        below = row;
    }
    return static_cast<float>(value) / static_cast<float>(below.*measure) * static_cast<float>(below._benchmarkScore);
}
