#pragma once

#include <string_view>

/// A point in time, or the span between two, in seconds.
struct Times {
    double real = 0;
    /// What the main thread has worked. Other programs on the machine hardly change it.
    double work = 0;

    /// Since the process began.
    static Times Now();
    Times operator-(const Times& earlier) const { return {real - earlier.real, work - earlier.work}; }
};

/// All that the process holds in memory, libraries and the graphics driver included.
double ResidentMegabytes();

/// Prints figures beside their limits, and remembers whether all of them hold.
class Scoreboard {
public:
    void AtMost(std::string_view what, double value, double limit, std::string_view unit, std::string_view remark = {});
    void AtLeast(std::string_view what, double value, double limit, std::string_view unit,
                 std::string_view remark = {});
    void Milliseconds(std::string_view what, const Times& span, double limit);

    bool DoAllHold() const { return _doAllHold; }

private:
    void Print(bool holds, std::string_view what, double value, std::string_view limit, std::string_view unit,
               std::string_view remark);

    bool _doAllHold = true;
};
