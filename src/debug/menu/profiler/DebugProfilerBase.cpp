/*
 * Closes, shows and forgets the measured sections once for every drawn picture. OnCreate makes the
 * profiler with its limit of sections, OnStart begins the first root, and from then on OnGui ends
 * that root and begins the next. The measuring calls are passed on only while the object is active
 * and the profiler exists, so a call before OnCreate does nothing.
 */
#include "debug/menu/profiler/DebugProfilerBase.h"

#include "debug/menu/TovixDebugMenuManager.h"
#include "platform/frame/App.h"
#include "platform/input/Screen.h"
#include "platform/object/Registration.h"

namespace TovixEngine {

REGISTER(DebugProfilerBase)

void DebugProfilerBase::OnCreate() {
    Component::OnCreate();
    _profiler.emplace(_maxSections);
}

void DebugProfilerBase::OnStart() {
    Component::OnStart();
    _profiler->Reset();
}

void DebugProfilerBase::OnGui() {
    Component::OnGui();
    // What leads to one picture counts as one frame.
    if (!App::Current().IsFrameDrawn()) return;
    _profiler->FinalizeFrame();
    const Vec2 screen = Screen::Size();
    // Worked out anew for each picture, so it follows a change of the screen's size. A share of
    // 0.5 on a width of 1920 gives 960.
    _outputRectScreen = {_outputRectNorm.x * screen.x, _outputRectNorm.y * screen.y, _outputRectNorm.width * screen.x,
                         _outputRectNorm.height * screen.y};
    // The menu's pages have texts in the same place.
    if (!TovixDebugMenuManager::_pExists() || !TovixDebugMenuManager::_pInstance()->_pIsShowing())
        _profiler->RenderGui(_outputRectScreen);
    // Also runs when the menu has hidden the output, so sections do not pile up over several
    // pictures.
    _profiler->Reset();
}

void DebugProfilerBase::_pIsShowAccumulated(bool isShowAccumulated) {
    if (_profiler) _profiler->IsShowAccumulated(isShowAccumulated);
}

void DebugProfilerBase::BeginSection(std::string_view label, std::string_view firstSplitLabel) {
    if (IsMeasuring()) _profiler->BeginSection(label, firstSplitLabel);
}

void DebugProfilerBase::SplitSection(std::string_view splitLabel) {
    if (IsMeasuring()) _profiler->SplitSection(splitLabel);
}

void DebugProfilerBase::EndSection(bool isDumpToConsole) {
    if (IsMeasuring()) _profiler->EndSection(isDumpToConsole);
}

void DebugProfilerBase::SetInt(std::string_view data, int value) {
    if (IsMeasuring()) _profiler->SetInt(data, value);
}

void DebugProfilerBase::Increment(std::string_view data) {
    if (IsMeasuring()) _profiler->Increment(data);
}

}  // namespace TovixEngine
