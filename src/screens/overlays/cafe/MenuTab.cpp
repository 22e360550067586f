#include "screens/overlays/cafe/MenuTab.h"

#include <string>

#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"

REGISTER(MenuTab)

void MenuTab::SetOpen(bool isOpen) {
    _openTabRect->Object().SetActive(isOpen);
    _closedTabRect->Object().SetActive(!isOpen);
    _unlockedText->SetColour(isOpen ? _openUnlockedColour : _closedUnlockedColour);
    _titleText->SetColour(isOpen ? _openTitleColour : _closedTitleColour);
}

void MenuTab::UpdateNotificationPip(int amount) {
    if (!_notificationPip || !_notificationValue) return;
    _notificationPip->SetActive(amount > 0);
    _notificationValue->SetText(std::to_string(amount));
}
