#pragma once

#include <vector>

#include "core/singletons/WithInstance.h"
#include "platform/base/Maths.h"
#include "platform/frame/Routine.h"
#include "platform/object/Callback.h"
#include "screens/ScreenBaseProject.h"

class Button;
class ClipPlayer;
class HappinessReward;
class RichText;
class ScrollView;
class UiRect;

/// The current café's road of rewards, stage below stage, and the offer of the VIP pass.
class ScreenOverlayHappinessRewardRoad final
    : public WithInstance<ScreenOverlayHappinessRewardRoad, ScreenBaseProject> {
public:
    static bool IsVipPassOwned();

    Ref<ScrollView> _pScrollRect() const { return _scrollRect; }
    Ref<HappinessReward> _pFirstReward() const { return _firstReward; }
    /// Where its claim button was when the road was built.
    Vec3 _pFirstRewardPos() const { return _posFirstReward; }

    /// Builds all stages anew, some in each frame.
    void PopulateRewards(Callback<> onComplete = {});

    /// For the player. The road can still be moved from here.
    void DisableScrolling(bool disable);
    /// Glides until the target is in the middle of the view.
    void SetAutoScrollPosition(const UiRect& target);
    void SnapScollRectToTop();
    void HighlightFirstCafePrise();
    void HighlichtVipPurchase();

    void BtnOnClose();
    void BtnOnPurchaseVip();
    void OnVipPurchaseAttemptFinished(bool purchased);

    void OnUpdate() override;

protected:
    void OnShowScreen() override;
    void OnExitScreen() override;

private:
    static constexpr float TIME_AUTO_SCROLL = 1;

    void ShowVipState(bool isOwned);
    Routine BuildRewards(Callback<> onComplete);
    void AddReward(int index);
    Routine ScrollToPlayersStage();
    std::size_t PlayersStage() const;
    void StartAutoScroll(float target);
    void UpdateAutoScroll();
    void PlayHighlight();

    Ref<SceneObject> _goVipPurchase, _goVipActive, _goVipInactive;
    Ref<RichText> _txtPrice;
    /// For gold and cash, and for items and cafés. Copies go beside the first.
    Ref<SceneObject> _goRewardTemplateNormal, _goRewardTemplateMilestone;
    Ref<ScrollView> _scrollRect;
    Ref<ClipPlayer> _animVipPurchase;
    Ref<Button> _btnClose;

    float _countDownAutoScroll = 0;
    float _targetAutoScroll = 0;
    Vec3 _posFirstReward{0};
    std::vector<Ref<HappinessReward>> _rewards;
    Ref<HappinessReward> _firstReward;
    Routine _building;

    FIELDS(ScreenBaseProject, _goVipPurchase, _goVipActive, _goVipInactive, _txtPrice, _goRewardTemplateNormal,
           _goRewardTemplateMilestone, _scrollRect, _animVipPurchase, _btnClose)
    HANDLERS(BtnOnClose, BtnOnPurchaseVip)
};
