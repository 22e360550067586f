#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/pools/ObjectPool.h"
#include "platform/base/Maths.h"

struct GuiStyle;

namespace TovixEngine {

/// Measures named sections of one frame, which may lie inside each other, by the wall clock.
///
///     profiler.BeginSection("save", "collect");
///     profiler.SplitSection("write");
///     profiler.EndSection();
class DebugProfiler {
public:
    struct Section {
        std::string _fullLabel() const { return _parent ? _parent->_fullLabel() + "/" + _label : _label; }

        std::string _label;
        /// One of several parts of its parent that follow each other.
        bool _isSplit = false;
        /// In seconds.
        double _startTime = 0;
        float _duration = 0;
        /// Counters of the last run, in the order in which they were first set.
        std::vector<std::pair<std::string, int>> _intData;
        /// The sum of all runs.
        float _durationAcc = 0;
        // The pool owns them all.
        Section* _parent = nullptr;
        Section* _firstChild = nullptr;
        Section* _nextSibling = nullptr;
    };

    /// Sections beyond this number are not measured. The clock answers seconds.
    explicit DebugProfiler(int maxSections, std::function<double()> clock = WallClock);

    /// Forgets all sections and begins the root.
    void Reset();
    void BeginSection(std::string_view label, std::string_view firstSplitLabel = {});
    /// Ends the running split and begins the next; nothing happens in a section without splits.
    void SplitSection(std::string_view splitLabel);
    void EndSection(bool isDumpToConsole = false);
    /// Ends the root; warns when another section is still open.
    void FinalizeFrame();

    /// Counters of the running section.
    void SetInt(std::string_view data, int value);
    void Increment(std::string_view data);

    /// Whether a section that ran several times shows their sum, or its last run.
    bool IsShowAccumulated() const { return _isShowAccumulated; }
    void IsShowAccumulated(bool isShowAccumulated) { _isShowAccumulated = isShowAccumulated; }
    const std::string& Dump();
    void RenderGui(Rect rect, const GuiStyle* style = nullptr);

private:
    static double WallClock();
    void Begin(std::string_view label, bool isSplit);
    Section* FindOrAddChild(std::string_view label, bool isSplit);
    void EndCurrent();
    int& Counter(std::string_view data);
    void DumpSection(const Section& section, int depth, const std::function<void(const std::string&)>& output) const;

    bool _isShowAccumulated = true;
    Section* _rootSection = nullptr;
    Section* _currSection = nullptr;
    ObjectPool<std::shared_ptr<Section>> _sectionPool;
    std::string _outputString;
    std::function<double()> _clock;
};

}  // namespace TovixEngine
