#pragma once

#include "screens/hud/panels/AreaPanelService.h"

/// The page of the host's desk: how long it takes to seat a guest.
class AreaPanelFrontOfHouse final : public AreaPanelService {
public:
    AreaPanelFrontOfHouse();

protected:
    void ShowFigures() override;

private:
    Ref<RichText> _txtSeatSpeed;

    FIELDS(AreaPanelService, _txtSeatSpeed)
};
