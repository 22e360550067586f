/*
 * Draws one upgrade track as a tab and reports presses on it. Setup stores the track and Refresh
 * redraws the tab from it, taking the selection from AreaPanelTable. A press does not select
 * anything here: it raises the shared event, and the tab shows the result at its next Refresh.
 */
#include "screens/hud/panels/AreaUpgradeTab.h"

#include <fmt/format.h>

#include <utility>

#include "cafe/areas/CafeAreaBase.h"
#include "cafe/areas/CafeAreaUpgrade.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "screens/hud/panels/AreaPanelTable.h"
#include "ui/UIData.h"

REGISTER(AreaUpgradeTab)

void AreaUpgradeTab::OnDisable() {
    // The page can go while the tab still grows.
    if (_selectAnimation) _selectAnimation->Object().SetLocalScale(Vec3(1));
    Component::OnDisable();
}

void AreaUpgradeTab::Setup(std::shared_ptr<CafeAreaUpgrade> upgrade) {
    _upgrade = std::move(upgrade);
    Refresh();
}

void AreaUpgradeTab::Refresh() {
    if (!_upgrade) return;
    _isSelected = _upgrade->_pUpgradeType() == AreaPanelTable::_pSelectedUpgradeType();
    Elements::SetActive(_contentConnectObj, _isSelected);
    if (_txtLevel && _levelTxtHolder) ShowLevel();
    Elements::SetSprite(_image, UIData::GetUpgradeIcon(_upgrade->_pUpgradeType()));
    Elements::SetSprite(_bgImage, _isSelected ? _selectedBg : _defaultBg);
    Object().SetLocalScale(Vec3(_isSelected ? SELECTED_SCALE : 1));
}

void AreaUpgradeTab::ShowLevel() {
    // Levels count from zero: level 2 of a maximum of 5 reads "3/5", and level 4 reads "5/5" in
    // the colour for the maximum. A track at NOT_BOUGHT hides the holder instead.
    const int reached = _upgrade->_pLevel() + 1;
    _levelTxtHolder->SetActive(_upgrade->_pLevel() != CafeAreaBase::NOT_BOUGHT);
    _txtLevel->SetText(fmt::format("{0}/{1}", reached, _upgrade->_pMaxLevel()));
    _txtLevel->SetColour(reached < _upgrade->_pMaxLevel() ? _levelColour : _maxLevelColour);
}

void AreaUpgradeTab::OnPressed() {
    if (!_upgrade) return;
    // A listener may refresh this tab during the raise and so change _isSelected. Comparing before
    // and after plays the clip only for a press that selected the tab, not for one on a tab
    // already selected.
    const bool wasSelected = _isSelected;
    _OnPressed->Raise(_upgrade->_pUpgradeType());
    if (_isSelected && !wasSelected) Elements::Play(_selectAnimation);
}
