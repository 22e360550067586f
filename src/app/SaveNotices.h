#pragma once

#include <optional>
#include <string>

#include "platform/services/ModalPage.h"

class FolderLock;

/// Tells the player, on a page over the game, when something is wrong with the save.
class SaveNotices {
public:
    /// Why the game must not start, if there is a reason: it would write over somebody's progress.
    static std::optional<ModalPage::Content> Refusal(const FolderLock& lock);
    /// Shows the page, and quits when it is closed.
    static void Refuse(ModalPage::Content page);

    /// Once a frame. Tells of a damaged save once, and of failing saves each time they begin to fail.
    void Update();

private:
    bool _hasToldOfDamage = false;
    bool _hasToldOfFailure = false;
};
