#pragma once

#include "platform/object/Component.h"

class RichText;

namespace KorvaneOstrevoSDK {
class OstrevoClaimPopup;
class OstrevoHistoryPopup;
class OstrevoPromoPopup;
}  // namespace KorvaneOstrevoSDK

/// Opens the campaigns' popups from three buttons, in the orientation of the window.
class PromoViewer final : public Component {
public:
    void OnCampaignPressed();
    void OnClaimPressed();
    void OnHistoryPressed();

protected:
    void OnUpdate() override;

private:
    Ref<KorvaneOstrevoSDK::OstrevoPromoPopup> _promoPopup;
    Ref<KorvaneOstrevoSDK::OstrevoClaimPopup> _claimPopup;
    Ref<KorvaneOstrevoSDK::OstrevoHistoryPopup> _historyPopup;
    Ref<RichText> _status;

    FIELDS(Component, _promoPopup, _claimPopup, _historyPopup, _status)
    HANDLERS(OnCampaignPressed, OnClaimPressed, OnHistoryPressed)
};
