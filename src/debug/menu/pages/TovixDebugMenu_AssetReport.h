#pragma once

#include <string>

#include "debug/menu/TovixDebugMenu.h"

/// Shows and saves what the AssetLogger counts, and what has changed since an earlier count.
class TovixDebugMenu_AssetReport final : public TovixDebugMenu {
public:
    explicit TovixDebugMenu_AssetReport(std::string title);

private:
    static constexpr int SNAPSHOT_SLOTS = 3;

    void SaveReport();
    void UnloadUnusedAssets();
    void AddSlotButtons(int slot);
};
