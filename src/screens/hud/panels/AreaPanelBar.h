#pragma once

#include "screens/hud/panels/AreaPanelService.h"

/// The bar's page: how long a drink takes, and how many baristas there are.
class AreaPanelBar final : public AreaPanelService {
public:
    AreaPanelBar();

protected:
    void ShowFigures() override;

private:
    Ref<RichText> _txtServiceSpeed, _txtCurrentBaristas;

    FIELDS(AreaPanelService, _txtServiceSpeed, _txtCurrentBaristas)
};
