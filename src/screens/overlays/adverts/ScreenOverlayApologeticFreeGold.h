#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/PopupScreen.h"

class RichText;

/// Gold for a player who was sent back to the first café.
class ScreenOverlayApologeticFreeGold final : public WithInstance<ScreenOverlayApologeticFreeGold, PopupScreen> {
public:
    void BtnOnCollect();
    /// The gift is not offered again.
    void BtnOnClose();

private:
    void OnShowScreen() override;

    double _rewardAmount = 0;
    Ref<Button> _btnCollect;
    Ref<RichText> _rewardText;

    FIELDS(PopupScreen, _rewardAmount, _btnCollect, _rewardText)
    HANDLERS(BtnOnCollect, BtnOnClose)
};
