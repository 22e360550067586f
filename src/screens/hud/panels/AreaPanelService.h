#pragma once

#include <string>

#include "screens/hud/panels/AreaPanelBase.h"

/// What the pages of kitchen, bar, management and front of house share. They form a ring that the arrows walk.
class AreaPanelService : public AreaPanelBase {
public:
    void OnNavRight() override { GoTo(_page.right); }
    void OnNavLeft() override { GoTo(_page.left); }

protected:
    struct Page {
        int maxLevel;
        GameDefines::EDeductCurrencyReason reason;
        GameDefines::EAreaType left, right;
    };
    explicit AreaPanelService(const Page& page) : _page(page) {}

    void Setup() override;
    void DoUpgrade() override;
    /// The area's speed, and its staff.
    virtual void ShowFigures() = 0;

    std::string StaffText() const;

private:
    static void GoTo(GameDefines::EAreaType areaType);

    Page _page;

    FIELDS(AreaPanelBase)
};
