#pragma once

#include "platform/base/Colour.h"
#include "platform/object/Component.h"

class RichText;
class UiRect;

/// The tab of a menu's page, open or closed, with a pip for what is new on that page.
class MenuTab final : public Component {
public:
    void Show() { SetOpen(true); }
    void Hide() { SetOpen(false); }
    void UpdateNotificationPip(int amount);

private:
    void SetOpen(bool isOpen);

    Colour _openTitleColour, _openUnlockedColour, _closedTitleColour, _closedUnlockedColour;
    Ref<UiRect> _openTabRect, _closedTabRect;
    Ref<RichText> _unlockedText, _titleText, _notificationValue;
    Ref<SceneObject> _notificationPip;

    FIELDS(Component, _openTitleColour, _openUnlockedColour, _closedTitleColour, _closedUnlockedColour, _openTabRect,
           _closedTabRect, _unlockedText, _titleText, _notificationValue, _notificationPip)
    HANDLERS(Show, Hide, UpdateNotificationPip)
};
