#pragma once

#include "screens/hud/panels/AreaPanelService.h"

/// The kitchen's page: how long a dish takes, and how many chefs there are.
class AreaPanelKitchen final : public AreaPanelService {
public:
    AreaPanelKitchen();

protected:
    void ShowFigures() override;

private:
    Ref<RichText> _txtCookingSpeed, _txtCurrentChefs;

    FIELDS(AreaPanelService, _txtCookingSpeed, _txtCurrentChefs)
};
