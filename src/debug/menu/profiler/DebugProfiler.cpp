#include "debug/menu/profiler/DebugProfiler.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cmath>

#include "platform/base/Log.h"
#include "platform/input/Screen.h"
#include "platform/io/NumberText.h"
#include "platform/ui/Gui.h"

namespace TovixEngine {

DebugProfiler::DebugProfiler(int maxSections, std::function<double()> clock)
    : _sectionPool(maxSections, [] { return std::make_shared<Section>(); }, {}), _clock(std::move(clock)) {}

// The game's own clocks stand still within a frame.
double DebugProfiler::WallClock() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void DebugProfiler::Reset() {
    _sectionPool.FreeAll();
    _rootSection = _currSection = nullptr;
    BeginSection("root");
}

void DebugProfiler::BeginSection(std::string_view label, std::string_view firstSplitLabel) {
    Begin(label, false);
    if (!firstSplitLabel.empty()) Begin(firstSplitLabel, true);
}

void DebugProfiler::Begin(std::string_view label, bool isSplit) {
    Section* section = FindOrAddChild(label, isSplit);
    if (!section) return;
    section->_startTime = _clock();
    section->_duration = 0;
    section->_intData.clear();
    _currSection = section;
}

DebugProfiler::Section* DebugProfiler::FindOrAddChild(std::string_view label, bool isSplit) {
    Section* noChildren = nullptr;
    Section** link = _currSection ? &_currSection->_firstChild : &noChildren;
    while (*link && (*link)->_label != label) link = &(*link)->_nextSibling;
    if (*link) return *link;

    Section* added = _sectionPool.Allocate().get();
    if (!added) return nullptr;
    *added = {._label = std::string(label), ._isSplit = isSplit, ._parent = _currSection};
    *link = added;
    if (!_rootSection) _rootSection = added;
    return added;
}

void DebugProfiler::SplitSection(std::string_view splitLabel) {
    if (!_currSection || !_currSection->_isSplit) return;
    EndCurrent();
    Begin(splitLabel, true);
}

void DebugProfiler::EndSection(bool isDumpToConsole) {
    if (_currSection && _currSection->_isSplit) EndCurrent();
    if (!_currSection) return;
    const Section& ended = *_currSection;
    EndCurrent();
    if (isDumpToConsole) DumpSection(ended, 0, [](const std::string& line) { Log::Info(line); });
}

void DebugProfiler::EndCurrent() {
    _currSection->_duration = static_cast<float>(_clock() - _currSection->_startTime);
    _currSection->_durationAcc += _currSection->_duration;
    _currSection = _currSection->_parent;
}

void DebugProfiler::FinalizeFrame() {
    if (!_currSection) return;
    if (_currSection == _rootSection) {
        EndCurrent();
    } else {
        Log::Warning("[DebugProfiler] Finalize error");
    }
}

int& DebugProfiler::Counter(std::string_view data) {
    for (auto& [name, value] : _currSection->_intData) {
        if (name == data) return value;
    }
    return _currSection->_intData.emplace_back(data, 0).second;
}

void DebugProfiler::SetInt(std::string_view data, int value) {
    if (_currSection) Counter(data) = value;
}

void DebugProfiler::Increment(std::string_view data) {
    if (_currSection) ++Counter(data);
}

const std::string& DebugProfiler::Dump() {
    _outputString.clear();
    if (_rootSection) DumpSection(*_rootSection, 0, [this](const std::string& line) { _outputString += line + "\n"; });
    return _outputString;
}

void DebugProfiler::DumpSection(const Section& section, int depth,
                                const std::function<void(const std::string&)>& output) const {
    const std::string indent(static_cast<std::size_t>(2 * depth), ' ');
    const float seconds = _isShowAccumulated ? section._durationAcc : section._duration;
    output(fmt::format("{}{}:{}ms", indent, section._label, NumberText::Fixed(seconds * 1000, 2)));
    for (const auto& [name, value] : section._intData) output(fmt::format("{}  {}:{}", indent, name, value));
    for (const Section* child = section._firstChild; child; child = child->_nextSibling)
        DumpSection(*child, depth + 1, output);
}

void DebugProfiler::RenderGui(Rect rect, const GuiStyle* style) {
    constexpr float LINES_ON_SCREEN = 50;
    constexpr Colour SHADE{0, 0, 0, 0.8f}, WHITE{1, 1, 1, 1};
    const GuiStyle defaultStyle{.fontSize = std::floor(Screen::Size().y / LINES_ON_SCREEN),
                                .textColour = WHITE,
                                .background = WHITE,
                                .isRich = false};
    const GuiStyle& used = style ? *style : defaultStyle;
    // No more shade than the text needs: the game is still to be seen. One pixel more, or a line might be broken.
    const Vec2 size = Gui::Measure(Dump(), used) + 1.0f;
    rect.width = std::min(rect.width, size.x);
    rect.height = std::min(rect.height, size.y);
    const Colour background = Gui::Background();
    Gui::SetBackground(SHADE);
    // Not a box, which would keep all presses from the game.
    Gui::Label(rect, _outputString, used);
    Gui::SetBackground(background);
}

}  // namespace TovixEngine
