#pragma once

#include <memory>
#include <string>

#include "debug/menu/pages/TovixDebugMenu_TwoInfoColumns.h"

/// What is known of the device, with pages for its scores and for the quality of the picture.
class TovixDebugMenu_SystemInfo final : public TovixDebugMenu_TwoInfoColumns {
public:
    explicit TovixDebugMenu_SystemInfo(std::string title);

private:
    static std::string DeviceFacts();
    static std::string GraphicsFacts();
    static std::shared_ptr<TovixDebugMenu> MakeQualityPage();
    static std::shared_ptr<TovixDebugMenu> MakeAnalyserPage();
};
