/*
 * Declares the goal screen, whose public methods refresh it, choose its reward and answer its
 * buttons. The reward popup is a part of this screen, with its own title, buff text and picture.
 */
#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/ScreenBaseProject.h"

class CafeMenuItem;
class Image;
class RichText;
class Slider;

/// The reward for every so many adverts: a new dish, or gold once the café has all of its dishes.
class ScreenOverlayAdWatchGoal final : public WithInstance<ScreenOverlayAdWatchGoal, ScreenBaseProject> {
public:
    void Refresh();
    void SetReward();
    void ToggleRewardPopupActive(bool isActive);

    void OnBtnClaim();
    // Hides the popup and no more: OnBtnClaim has already given the dish.
    void OnBtnCollectMenuItem() { ToggleRewardPopupActive(false); }
    void OnBtnClose();

    void OnCreate() override;

private:
    static constexpr char LOCALISED_DESC_NODE[] = "ACHIEVEMENT_GOAL_WATCHAD_DESC";
    static constexpr char LOCALISED_NODE_DISH[] = "GOALS_DISH";
    // The amount of gold in place of a dish, used both for the text and for the payment.
    static constexpr double GOLD_REWARD = 1;

    void OnShowScreen() override;
    void GiveDish();

    Ref<RichText> _txtDescription, _txtReward, _txtProgress;
    // Besides switching the claim button on and off, it leads to the button's image and gives the
    // place from which the gold flies.
    Ref<CanvasGroup> _claimBtnCanvas;
    Ref<Image> _imgCoin, _imgMenu;
    Ref<Slider> _progressBar;
    Ref<SceneObject> _uiShiny;
    /// Shows the dish that was won.
    Ref<SceneObject> _rewardPopup;
    Ref<RichText> _rewardPopupTitle, _rewardPopupBuff;
    Ref<Image> _rewardPopupImage;

    // Set by SetReward and read by OnBtnClaim, so the claim gives the kind of reward on show.
    bool _isMenuReward = false;
    Ref<CafeMenuItem> _menuItem;

    FIELDS(ScreenBaseProject, _txtDescription, _txtReward, _txtProgress, _claimBtnCanvas, _imgCoin, _imgMenu,
           _progressBar, _uiShiny, _rewardPopup, _rewardPopupTitle, _rewardPopupBuff, _rewardPopupImage)
    HANDLERS(OnBtnClaim, OnBtnCollectMenuItem, OnBtnClose)
};
