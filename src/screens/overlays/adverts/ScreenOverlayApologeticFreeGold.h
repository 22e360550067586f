#pragma once

#include "platform/base/PerRun.h"
#include "screens/PopupScreen.h"

class RichText;

/// Gold for a player who was sent back to the first café.
class ScreenOverlayApologeticFreeGold final : public PopupScreen {
public:
    static Ref<ScreenOverlayApologeticFreeGold> _pInstance() { return _instance; }

    void BtnOnCollect();
    /// The gift is not offered again.
    void BtnOnClose();

    void OnCreate() override;

private:
    void OnShowScreen() override;

    static inline PerRun<Ref<ScreenOverlayApologeticFreeGold>> _instance;

    double _rewardAmount = 0;
    Ref<Button> _btnCollect;
    Ref<RichText> _rewardText;

    FIELDS(PopupScreen, _rewardAmount, _btnCollect, _rewardText)
    HANDLERS(BtnOnCollect, BtnOnClose)
};
