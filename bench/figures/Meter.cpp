/*
 * Reads clocks and memory from the system and prints figures beside their limits. Times::Now pairs
 * the time since the process began with the processor time of the calling thread, so both ends of
 * a span have to be taken on the same thread. The public methods of the scoreboard all end in
 * Print, which keeps the verdict.
 */
#include "bench/figures/Meter.h"

#include <fmt/format.h>
#include <unistd.h>

#include <cstdio>
#include <ctime>
#include <fstream>
#include <string>

namespace {
double SecondsOf(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

/// In seconds since the machine was started. Loading the libraries comes after it, and before main.
double StartOfProcess() {
    constexpr int START_TIME_FIELD = 22;
    std::ifstream status("/proc/self/stat");
    std::string field;
    // Each word overwrites the one before, so the 22nd is left. It counts clock ticks: at 100 a
    // second, 12345 becomes 123.45 s.
    for (int i = 0; i < START_TIME_FIELD; ++i) status >> field;
    return std::stod(field) / static_cast<double>(sysconf(_SC_CLK_TCK));
}
}  // namespace

Times Times::Now() {
    static const double start = StartOfProcess();
    // CLOCK_BOOTTIME counts from the start of the machine, as the start of the process does, so
    // the two can be subtracted.
    return {SecondsOf(CLOCK_BOOTTIME) - start, SecondsOf(CLOCK_THREAD_CPUTIME_ID)};
}

double ResidentMegabytes() {
    double pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

void Scoreboard::AtMost(std::string_view what, double value, double limit, std::string_view unit,
                        std::string_view remark) {
    Print(value <= limit, what, value, fmt::format("at most {}", limit), unit, remark);
}

void Scoreboard::AtLeast(std::string_view what, double value, double limit, std::string_view unit,
                         std::string_view remark) {
    Print(value >= limit, what, value, fmt::format("at least {}", limit), unit, remark);
}

void Scoreboard::Milliseconds(std::string_view what, const Times& span, double limit) {
    AtMost(what, span.real * 1000, limit, "ms", fmt::format("main thread {:.4g} ms", span.work * 1000));
}

void Scoreboard::Print(bool holds, std::string_view what, double value, std::string_view limit, std::string_view unit,
                       std::string_view remark) {
    // One miss stays; no later figure can make up for it.
    _doAllHold = _doAllHold && holds;
    fmt::print("{:4} {:<58} {:>7.4g} {:<5} {:<13} {}\n", holds ? "ok" : "MISS", what, value, unit, limit, remark);
    std::fflush(stdout);
}
