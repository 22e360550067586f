#pragma once

#include <string>

#include "screens/overlays/adverts/ScreenOverlayAdPlacementBase.h"

class BuffModifier;

/// What the offers of the speed boost and the feeding frenzy share: both start a countdown in the open café.
class TimedBoostOffer : public ScreenOverlayAdPlacementBase {
public:
    void OnCreate() override;

protected:
    using ScreenOverlayAdPlacementBase::ScreenOverlayAdPlacementBase;

    virtual void RefreshGoldButtonsAndIcons() { ShowGoldButton(_btnGold, _imgCoin); }
    void ShowCafe();
    /// Its duration, and how many times as fast.
    void ShowModifier(const BuffModifier& modifier);
    /// The last step of showing.
    void LayOut();
    static std::string DurationText(const BuffModifier& modifier);
    /// One that runs begins again.
    static void StartTimer(const BuffModifier& modifier);

    Ref<Button> _btnGold;
    Ref<RichText> _txtGoldAmount;

private:
    void OnGoldValueChanged() { RefreshGoldButtonsAndIcons(); }

    Ref<UiRect> _rectCafeNameFlag;
    Ref<Image> _imgCoin, _imgFlag, _imgCafe;
    Ref<RichText> _txtCafeName, _txtTime, _txtMultiplier;

    FIELDS(ScreenOverlayAdPlacementBase, _btnGold, _txtGoldAmount, _rectCafeNameFlag, _imgCoin, _imgFlag, _imgCafe,
           _txtCafeName, _txtTime, _txtMultiplier)
};
