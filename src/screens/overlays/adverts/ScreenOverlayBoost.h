#pragma once

#include <string>

#include "core/singletons/WithInstance.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"
#include "screens/PopupScreen.h"

class AdButton;
class BuffModifier;
class Image;
class RichText;
class Slider;

/// Offers double earnings for an advert. It stays open, so that the player can stack several boosts, up to a cap.
class ScreenOverlayBoost final : public WithInstance<ScreenOverlayBoost, PopupScreen> {
public:
    static inline PerRun<Event<>> _OnRewardGiven;

    const Ref<Button>& _pFreeButton() const { return _freeButton; }
    void _pFreeButton(Ref<Button> button) { _freeButton = button; }
    using PopupScreen::_pCloseButton;
    void _pCloseButton(Ref<Button> button) { _closeButton = button; }

    /// The free button takes the advert button's place, until the popup closes.
    void ToggleFreeButton(bool isFree);
    void GiveReward(bool didWatchAd);

    void OnAdButton();
    void BtnOnFree();
    void BtnOnClose();
    void OnInstantButtonAction() override;

    void OnCreate() override;
    void OnUpdate() override;

private:
    static constexpr char LOCALISED_NODE_CASH_BOOST[] = "SHARED_CASH_BOOST";
    static constexpr char LOCALISED_NODE_BOOST_INCOME[] = "BOOST_BOOSTED_INCOME";
    static constexpr char LOCALISED_NODE_BOOST_INCOME_ADD[] = "BOOST_BOOSTED_INCOME_ADD";

    void OnShowScreen() override;
    void OnExitScreen() override;
    void ShowModifier();
    void ShowTimeLeft();
    std::string OfferToStart() const;
    /// Near the cap, an advert adds less than a whole boost.
    std::string OfferToAdd(double secondsLeft) const;

    Ref<ClipPlayer> _animSlider;
    /// The seconds that are left, and those that one more advert would make of them.
    Ref<Slider> _boostBar, _boostBarPotential;
    Ref<RichText> _timeRemainingText, _contentText, _headerText;
    Ref<Image> _imgRestaurantFlag;
    Ref<SceneObject> _gameObjectRemainingTime;
    Ref<AdButton> _adButton;
    Ref<Button> _freeButton;
    Ref<SceneObject> _buttonShine;

    bool _isAdShowing = false;
    Ref<BuffModifier> _modifier;
    std::string _eventId;

    FIELDS(PopupScreen, _animSlider, _boostBar, _boostBarPotential, _timeRemainingText, _contentText, _headerText,
           _imgRestaurantFlag, _gameObjectRemainingTime, _adButton, _freeButton, _buttonShine)
    HANDLERS(BtnOnFree, BtnOnClose)
};
