/*
 * Declares the tab that shows a track's icon, level and selection, and passes its presses on
 * through an event that belongs to the class.
 */
#pragma once

#include <memory>

#include "gamedata/GameDefines.h"
#include "platform/base/Colour.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"
#include "platform/ui/Sprite.h"

class Button;
class CafeAreaUpgrade;
class ClipPlayer;
class Image;
class RichText;

/// The tab of one track on the table's page.
class AreaUpgradeTab final : public Component {
public:
    static constexpr float SELECTED_SCALE = 1.15f;

    // One event for all tabs, so a listener subscribes once and learns from the argument which
    // track was pressed.
    static inline PerRun<Event<GameDefines::EAreaUpgradeType>> _OnPressed;

    Ref<Button> _pButton() const { return _button; }
    void Setup(std::shared_ptr<CafeAreaUpgrade> upgrade);
    void Refresh();
    void OnPressed();

    void OnDisable() override;

private:
    void ShowLevel();

    Ref<RichText> _txtLevel;
    Ref<Image> _image, _bgImage;
    /// Joins the selected tab to the page.
    Ref<SceneObject> _contentConnectObj;
    Ref<SceneObject> _levelTxtHolder;
    Ref<Button> _button;
    /// It grows under the finger.
    Ref<ClipPlayer> _selectAnimation;
    Sprite _defaultBg, _selectedBg;
    Colour _levelColour, _maxLevelColour;

    // Empty until Setup. Refresh and OnPressed do nothing without it.
    std::shared_ptr<CafeAreaUpgrade> _upgrade;
    // As of the last Refresh, not live: a change of selection elsewhere shows only once this tab
    // is refreshed.
    bool _isSelected = false;

    FIELDS(Component, _txtLevel, _image, _bgImage, _contentConnectObj, _levelTxtHolder, _button, _selectAnimation,
           _defaultBg, _selectedBg, _levelColour, _maxLevelColour)
    HANDLERS(OnPressed)
};
