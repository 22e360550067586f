#pragma once

#include <string>

#include "debug/menu/TovixDebugMenu.h"

/// A page with two texts side by side.
class TovixDebugMenu_TwoInfoColumns : public TovixDebugMenu {
public:
    using TovixDebugMenu::TovixDebugMenu;

    using TovixDebugMenu::AddInfoTextFunction;
    void AddInfoTextFunction(TextFunction textAreaFunction, TextFunction secondTextAreaFunction,
                             bool addTextRefreshButton);
    void RefreshText() override;

protected:
    void DrawInfoText() override;

private:
    void PlaceColumns();

    TextFunction _secondColoumTextFunction;
    std::string _secondColumnDebugInfo;
    bool _hasDefinedSecondColoumn = false;
    Rect _leftSide, _rightSide;
    Vec2 _leftScrollPosition{0};
    Rect _leftTextContentRect;
    Vec2 _rightScrollPosition{0};
    Rect _rightTextContentRect;
};
