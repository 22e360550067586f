#include "debug/menu/pages/TovixDebugMenu_TwoInfoColumns.h"

#include "debug/menu/TovixDebugMenuManager.h"
#include "platform/ui/Gui.h"

void TovixDebugMenu_TwoInfoColumns::AddInfoTextFunction(TextFunction textAreaFunction,
                                                        TextFunction secondTextAreaFunction,
                                                        bool addTextRefreshButton) {
    _secondColoumTextFunction = std::move(secondTextAreaFunction);
    AddInfoTextFunction(std::move(textAreaFunction), addTextRefreshButton);
}

void TovixDebugMenu_TwoInfoColumns::RefreshText() {
    if (_secondColoumTextFunction) {
        _secondColumnDebugInfo = _secondColoumTextFunction();
        _hasDefinedSecondColoumn = true;
    }
    TovixDebugMenu::RefreshText();
    PlaceColumns();
}

// With every refresh, so also when the page is shown and when the screen has changed its size.
void TovixDebugMenu_TwoInfoColumns::PlaceColumns() {
    const Ref<TovixDebugMenuManager> manager = TovixDebugMenuManager::_pInstance();
    if (!manager) return;
    _leftSide = manager->_infoTextDisplayArea;
    _leftSide.width /= 2;
    _rightSide = _leftSide;
    _rightSide.x += _leftSide.width;

    const float width = manager->BesideScrollBar(_leftSide.width);
    _leftTextContentRect = {0, 0, width, Gui::Measure(_debugText, manager->_infoTextStyle, width).y};
    _rightTextContentRect = {0, 0, width, Gui::Measure(_secondColumnDebugInfo, manager->_infoTextStyle, width).y};
}

void TovixDebugMenu_TwoInfoColumns::DrawInfoText() {
    if (!_hasTextDefined) return;
    const GuiStyle& style = TovixDebugMenuManager::_pInstance()->_infoTextStyle;
    DrawScrollView(_leftSide, _leftScrollPosition, _leftTextContentRect,
                   [&] { Gui::Label(_leftTextContentRect, _debugText, style); });
    if (!_hasDefinedSecondColoumn) return;
    DrawScrollView(_rightSide, _rightScrollPosition, _rightTextContentRect,
                   [&] { Gui::Label(_rightTextContentRect, _secondColumnDebugInfo, style); });
}
