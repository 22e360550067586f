#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "platform/frame/Routine.h"
#include "screens/ScreenBaseProject.h"

class AdButton;
class ClipPlayer;
class RichText;
class Slider;

/// The test kitchen: starts, hurries and collects research. It shows one panel for each state of ResearchController.
class ScreenOverlayResearch final : public WithInstance<ScreenOverlayResearch, ScreenBaseProject> {
public:
    Ref<Button> _pCloseButton() const { return _closeButton; }
    Ref<Button> _pResearchButton() const { return _researchButton; }
    Ref<AdButton> _pAdButtonFinish() const { return _adButtonFinish; }
    Ref<Button> _pCollectButton() const { return _collectButton; }

    void OnBtnResearch();
    /// A whole research for gold.
    void OnBtnInstant();
    /// The rest of the running one for gold.
    void BtnOnBtnInstantResearchGold();
    void OnAdButtonFinish();
    /// Shortens the wait for energy.
    void OnAdButtonSpeedUp();
    void OnBtnComplete();
    void OnBtnClose();

    void UpdatePanels();
    void CloseScreen();

    void OnCreate() override;
    void OnUpdate() override;

private:
    /// In the order of _topPanels.
    enum class Panel { READY, RESEARCHING, COMPLETE, OUT_OF_ENERGY };

    static constexpr std::string_view DEBUG_LOG_PREFIX = "[ScreenOverlayResearch] ";
    static constexpr std::string_view ANIM_OUT = "ScreenOutBottom";
    static constexpr std::string_view ANIM_IN = "ScreenInBottom";
    static constexpr char LOCALISED_NODE_SPEED_UP[] = "SHARED_TEXT_SPEED_UP";
    static constexpr char LOCALISED_NODE_RESEARCH[] = "RESEARCH_RESEARCHING";
    static constexpr char LOCALISED_NODE_FREE_RESEARCH[] = "RESEARCH_FREE";

    void OnShowScreen() override;
    void ShowPrices();
    static Panel ChoosePanel();
    void UpdateReadyPanel(bool isRecharging);
    void ShowProgress(const std::string& headerNode, float secondsLeft, float shareLeft);

    /// False when the player has too little, and is sent to the shop, or when there is nothing to finish.
    bool TryFinishForGold(double cost);
    /// False when the press does not count.
    bool AcceptAdPress() const;
    void WatchAd(const std::string& placement, void (*giveReward)());
    Routine SlideOut();

    Ref<SceneObject> _scaleTransform;
    std::vector<Ref<SceneObject>> _topPanels;
    /// The energy, and the tag that it stands on.
    Ref<RichText> _txtCount;
    Ref<SceneObject> _energyTag;
    Ref<AdButton> _adButtonFinish, _adButtonSpeedUp;
    Ref<Button> _btnInstant, _closeButton, _researchButton, _finishNowButton, _collectButton;
    Ref<RichText> _txtBtnResearchTime, _txtBtnInstantCost, _txtBtnSkipAd;
    Ref<Slider> _sliderProgress;
    Ref<RichText> _txtSliderTimer, _txtSliderHeader;
    /// The ready panel has no bar: it counts down to the next energy in a line of its own.
    Ref<SceneObject> _rechargeLine;
    Ref<RichText> _txtRechargeTimer;
    Ref<ClipPlayer> _animation;
    Ref<RichText> _txtInstantFinishGoldAmount;

    bool _isAdShowing = false;
    bool _isComplete = false;
    bool _isAnimPlaying = false;
    double _instantResearchCost = 0;
    double _instantFinishGoldAmount = 0;

    FIELDS(ScreenBaseProject, _scaleTransform, _topPanels, _txtCount, _energyTag, _adButtonFinish, _adButtonSpeedUp,
           _btnInstant, _closeButton, _researchButton, _finishNowButton, _collectButton, _txtBtnResearchTime,
           _txtBtnInstantCost, _txtBtnSkipAd, _sliderProgress, _txtSliderTimer, _txtSliderHeader, _rechargeLine,
           _txtRechargeTimer, _animation, _txtInstantFinishGoldAmount)
    HANDLERS(OnBtnResearch, OnBtnInstant, BtnOnBtnInstantResearchGold, OnBtnComplete, OnBtnClose)
};
