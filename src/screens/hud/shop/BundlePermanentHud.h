#pragma once

#include <string>

#include "gamedata/GameDefines.h"
#include "platform/base/Enum.h"
#include "platform/object/Component.h"

class IAPBundleController;

/// The HUD's button of an offer that does not end. It hides once the player owns all that it leads to.
class BundlePermanentHud final : public Component {
public:
    MEMBER_ENUM(EBundlePermanentHudType, REMOVE_ADS, HIRE_STAFF, EARNINGS, MASTER_PACK, VIP, CUSTOMISE)

    void Refresh();
    void BtnOnPressed();

    void OnCreate() override;

private:
    bool IsOwned(IAPBundleController& bundles) const;
    void OpenOffer() const;
    void OnApplyBuffModifier(GameDefines::EBuffModifierType) { Refresh(); }
    void OnPurchase(const std::string&) { Refresh(); }

    EBundlePermanentHudType _type = EBundlePermanentHudType::REMOVE_ADS;

    FIELDS(Component, _type)
    HANDLERS(BtnOnPressed)
};
