#pragma once

#include "platform/object/Component.h"

class AdButton;
class CafeAreaBase;

/// Offers to take the current area to its next mega upgrade for an advert.
class AreaBoostPanel final : public Component {
public:
    void Refresh();
    void BtnOnClose();

    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnWatchAd();
    void OnAdFinished(bool giveReward);

    Ref<AdButton> _adButton;
    Ref<CafeAreaBase> _area;
    bool _isWatchingAd = false;

    FIELDS(Component, _adButton)
    HANDLERS(BtnOnClose)
};
