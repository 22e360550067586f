#pragma once

#include "screens/hud/panels/AreaPanelService.h"

/// The office's page: how fast the manager walks, and how many waiters there are.
class AreaPanelManagement final : public AreaPanelService {
public:
    AreaPanelManagement();

protected:
    void ShowFigures() override;

private:
    Ref<RichText> _txtManagerMoveSpeed, _txtCurrentWaiters;

    FIELDS(AreaPanelService, _txtManagerMoveSpeed, _txtCurrentWaiters)
};
