#include "app/SaveNotices.h"

#include <utility>

#include "platform/base/Log.h"
#include "platform/io/FolderLock.h"
#include "platform/io/Preferences.h"
#include "platform/services/PageTexts.h"
#include "platform/services/PlayerScript.h"

namespace {
ModalPage::Content Notice(const std::string& key, std::string_view detail, std::string_view buttonKey) {
    return {.picture = "💾",
            .title = PageTexts::Get(key + "_TITLE"),
            .text = PageTexts::Get(key + "_TEXT", detail),
            .buttons = {{PageTexts::Get(buttonKey), ModalPage::Face::PISTACHIO}}};
}

void ShowNotice(ModalPage::Content page, Callback<int> onClosed = {}) {
    ModalPage::Open(std::move(page), PlayerScript::IsPlayerPresent() ? std::nullopt : std::optional(0),
                    std::move(onClosed));
}
}  // namespace

std::optional<ModalPage::Content> SaveNotices::Refusal(const FolderLock& lock) {
    if (lock.IsTakenByAnother()) {
        Log::Error("The game is already running with this save", Files::PersistentFolder().string());
        return Notice("PAGE_ALREADY_RUNNING", "", "PAGE_CLOSE");
    }
    if (const std::error_code error = Preferences::ReadError()) {
        return Notice("PAGE_SAVE_UNREADABLE", error.message(), "PAGE_CLOSE");
    }
    return {};
}

void SaveNotices::Refuse(ModalPage::Content page) {
    ShowNotice(std::move(page), Callback<int>::Unowned([](int) { App::Current().Quit(); }));
}

void SaveNotices::Update() {
    const Preferences::Repair repair = Preferences::RepairAtStart();
    if (repair != Preferences::Repair::NONE && !std::exchange(_hasToldOfDamage, true)) {
        const bool isRestored = repair == Preferences::Repair::RESTORED;
        ShowNotice(Notice(isRestored ? "PAGE_SAVE_RESTORED" : "PAGE_SAVE_SALVAGED", "", "PAGE_PLAY_ON"));
    }
    const bool isFailing = Preferences::HasLastFlushFailed();
    if (isFailing && !_hasToldOfFailure) ShowNotice(Notice("PAGE_SAVE_FAILED", "", "PAGE_PLAY_ON"));
    _hasToldOfFailure = isFailing;
}
