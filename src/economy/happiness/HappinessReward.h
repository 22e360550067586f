#pragma once

#include <array>
#include <string>

#include "economy/happiness/HappinessController.h"
#include "gamedata/GameDefines.h"
#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"
#include "platform/ui/Sprite.h"

class Button;
class CanvasGroup;
class HappinessLevelMarker;
class HappinessProgressTracker;
class Image;
class InventoryItemBase;
class RichText;
class UiRect;

/// One stage on the road's screen: its free and its VIP reward, and the buttons that pay them.
class HappinessReward final : public Component {
public:
    /// After a free claim, with the stage's number.
    static inline PerRun<Event<int>> _OnRewardClaimedNormal;

    /// Of the free claim button.
    Vec3 _pPosBtn() const;
    Ref<UiRect> _pRectTrans() const;
    GameDefines::EHappinessReward _pRewardType() const { return _datalevel._rewardType; }

    /// Shows the stage as it is now. It may be called before the object is first switched on.
    void SetUp(int indexLevel);
    void OnBtnClaim();
    /// Without the VIP pass it points to the offer.
    void OnBtnClaimVip();

    /// What the current café earns in so many minutes while the player is away.
    static double GetCashRewardAmount(int minutes);
    /// Happy faces burst from a point of the interface.
    static void DoExplosionFx(Vec3 position);

private:
    static constexpr float ALPHA_ACTIVE = 1;
    static constexpr float ALPHA_INACTIVE = 0.65f;
    static constexpr int EXPLOSION_FX_NUM = 10;
    /// In canvas units.
    static constexpr float EXPLOSION_FX_SPREAD = 250;
    static constexpr std::size_t SPRITE_GOLD = 0, SPRITE_CASH = 1, NUM_SPRITES = 4;

    struct Paid {
        double money = 0, gold = 0;
    };

    void ShowPrizes();
    void ShowAmounts(std::size_t sprite, const std::string& free, const std::string& vip);
    std::string CashText(int minutes, bool isVip) const;
    /// The button, the tick and the frame of one of the two rewards.
    void ShowClaimState(bool isVip);
    bool IsClaimable(bool isVip) const;

    Paid PayAmount(int amount, Vec3 position) const;
    static void GiveItem(Ref<InventoryItemBase> item, Vec3 position);
    static void Celebrate(Vec3 position);
    void Report(const Paid& paid, GameDefines::EInventoryItem item, bool isVip) const;

    std::array<Sprite, NUM_SPRITES> _spritesReward, _spritesRewardVip;
    Ref<Image> _imgReward, _imgRewardVIP;
    Ref<Button> _btn, _btnVip;
    Ref<SceneObject> _goTick, _goTickVip;
    /// On the VIP button, while the pass is not owned.
    Ref<SceneObject> _goLockVip;
    Ref<CanvasGroup> _cgButtonVIP, _cgRewardFrame, _cgRewardFrameVip;
    /// A stage has either an amount or a name on its free side. The VIP text shows both.
    Ref<RichText> _txtAmount, _txtAmountVip, _txtItemName;

    int _indexLevel = 0;
    bool _vipActive = false;
    HappinessController::LevelData _datalevel;
    Ref<HappinessLevelMarker> _levelMarker;
    Ref<HappinessProgressTracker> _progressTracker;

    FIELDS(Component, _spritesReward, _spritesRewardVip, _imgReward, _imgRewardVIP, _btn, _btnVip, _goTick, _goTickVip,
           _goLockVip, _cgButtonVIP, _cgRewardFrame, _cgRewardFrameVip, _txtAmount, _txtAmountVip, _txtItemName)
    HANDLERS(OnBtnClaim, OnBtnClaimVip)
};
