#pragma once

#include "gamedata/GameDefines.h"

/// What the schedule knows of one kind of tab.
class BoostTab {
public:
    explicit BoostTab(GameDefines::EBoostType type) : _type(type) {}

    GameDefines::EBoostType _pType() const { return _type; }
    /// An active one is left out of the draw.
    bool _pIsActive() const { return _isActive; }
    void _pIsActive(bool value) { _isActive = value; }
    bool _pIsShowingTab() const { return _isShowingTab; }
    /// In real seconds since the start.
    double _pTimeTabShown() const { return _timeTabShown; }

    /// Notes that it comes up now.
    void MarkShown();
    /// Its boost runs in that café already.
    bool IsBlocked(GameDefines::ECafe cafe) const;

private:
    GameDefines::EBoostType _type;
    bool _isActive = false;
    bool _isShowingTab = false;
    double _timeTabShown = 0;
};
