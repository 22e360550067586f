#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/PopupScreen.h"

class Image;
class RichText;

/// Greets the player on the first visit to a café, with some money to begin with.
class ScreenOverlayWelcomeBonus final : public WithInstance<ScreenOverlayWelcomeBonus, PopupScreen> {
public:
    /// It was shown in the open café, but the game ended before the claim.
    static bool IsUnclaimed();

    void OnBtnClaim();
    void GiveReward();

private:
    void OnShowScreen() override;

    /// Where the notes start to fly.
    Ref<UiRect> _cashRect;
    Ref<UiRect> _mainPanel;
    Ref<RichText> _txtRestaurant;
    Ref<Image> _imgRestaurantFlag, _imgRestaurant;
    Ref<RichText> _txtAmount;
    double _reward = 0;

    FIELDS(PopupScreen, _cashRect, _mainPanel, _txtRestaurant, _imgRestaurantFlag, _imgRestaurant, _txtAmount)
    HANDLERS(OnBtnClaim)
};
