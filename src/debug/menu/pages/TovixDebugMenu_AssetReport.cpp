#include "debug/menu/pages/TovixDebugMenu_AssetReport.h"

#include <fmt/format.h>

#include "core/helpers/FileHelper.h"
#include "debug/menu/assets/AssetSnapshot.h"
#include "platform/io/Files.h"
#include "platform/world/WorldView.h"

TovixDebugMenu_AssetReport::TovixDebugMenu_AssetReport(std::string title) : TovixDebugMenu(std::move(title)) {
    AddButton("Show asset report", [this] { _pInfoText(AssetLogger::CreateSnapshot()->ToString()); });
    AddButton("Save asset report to file", [this] { SaveReport(); });
    AddButton("Unload unused assets", [this] { UnloadUnusedAssets(); });
    for (int slot = 0; slot < SNAPSHOT_SLOTS; ++slot) AddSlotButtons(slot);
}

void TovixDebugMenu_AssetReport::SaveReport() {
    const DateTime now = DateTime::Now();
    const Files::Path file =
        Files::PersistentFolder() / fmt::format("asset_report_{:02}-{:02}-{:02}_{:02}.{:02}.{:02}.txt", now.Day(),
                                                now.Month(), now.Year() % 100, now.Hour(), now.Minute(), now.Second());
    const bool isSaved = FileHelper::WriteTextFile(file, AssetLogger::CreateSnapshot()->ToString());
    _pInfoText(fmt::format("{}\"{}\"", isSaved ? "File saved to " : "Failed to save file to ", file.string()));
}

void TovixDebugMenu_AssetReport::UnloadUnusedAssets() {
    const auto countAssets = [] { return AssetLogger::CreateSnapshot()->_pTotalAssets(); };
    const int countBefore = countAssets();
    // Only models can go: references to data assets are weak, so nobody can tell that one of those is unused.
    WorldView::UnloadUnusedModels();
    _pInfoText(fmt::format("Assets unloaded: {}", countBefore - countAssets()));
}

void TovixDebugMenu_AssetReport::AddSlotButtons(int slot) {
    const auto saveLabel = [slot] {
        const auto saved = AssetLogger::GetSavedSnapshot(slot);
        return fmt::format("Save snapshot {}{}", slot + 1, saved ? "\n" + saved->_timeStamp.ToText() : "");
    };
    AddButton(saveLabel, [slot] { AssetLogger::SaveSnapshot(slot); });
    AddButton(fmt::format("Diff with snapshot {}", slot + 1), [this, slot] {
        const auto difference = AssetLogger::GetDiffWithSavedSnapshot(slot);
        _pInfoText(difference ? difference->ToString(true) : "");
    });
}
