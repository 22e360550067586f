#pragma once

#include <string>

#include "cafe/bubbles/WorldBubble.h"
#include "gamedata/GameDefines.h"
#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Tween.h"
#include "platform/object/Event.h"
#include "platform/ui/Sprite.h"

class CafeMenuItem;
class ClipPlayer;
class Image;
class ITimedEvent;
class PressReceiver;
class RichText;

/// The ring timer over a table, a cook or the manager. A tap shortens the job.
///
/// The owner gets one from ScreenCafeRoot::DisplayPopup, calls Setup and Show, and Remove when the job is done.
class Popup final : public WorldBubble {
public:
    MEMBER_ENUM(EPopupType, NULL_, ORDERING, PAYING, COOKING, TIMED_EVENT, MANAGER)

    static inline PerRun<Event<Popup&>> _OnSetup;
    /// When it has finished scaling in.
    static inline PerRun<Event<Popup&>> _OnShown;
    /// When it starts to scale out.
    static inline PerRun<Event<Popup&>> _OnRemove;

    EPopupType _pType() const { return _type; }
    Ref<ITimedEvent> _pTimedEvent() const { return _timedEvent; }
    bool _pIsShowing() const { return _isShowing; }
    /// Whether its face shows an unhappy guest.
    bool _pUnhappy() const { return _unhappy; }

    void Initialise();
    void Setup(Ref<ITimedEvent> timedEvent, Vec3 worldPosition, EPopupType type, Callback<> onPressed,
               const std::string& text = {});
    void Show();
    /// An empty text leaves the old one.
    void UpdatePopupAmountText(const std::string& text);
    void UpdatePopupWorldPosition(Vec3 position) { _worldPosition = position; }
    /// Scales out, then goes back to its pool.
    void Remove(float seconds);
    void ReturnToPool();
    void BtnOnPressed();

    void OnCreate() override;
    void OnUpdate() override;

private:
    /// Popups shown since the last tap was reported.
    static inline PerRun<int> _popupCount;

    bool IsTablePopup() const { return _type == EPopupType::ORDERING || _type == EPopupType::PAYING; }
    /// Those at the table for whom this popup runs.
    int NumGuests() const;
    Ref<CafeMenuItem> MenuItem() const;
    const Sprite& RingSprite() const;
    void SetTakesTaps(bool takesTaps);
    void SetSize();
    void SetIcon();
    void ScaleIn();
    void OnScaledOut();
    void UpdateRings();
    void UpdateEmoji();
    void ReportTap();
    void OnExitCafe(GameDefines::ECafe cafe);

    Ref<RichText> _amountText;
    /// The text with its backing.
    Ref<SceneObject> _amountTag;
    Ref<Image> _progressBar, _progressBarBoost;
    Ref<Image> _iconImage, _iconPayingImage, _iconManagerImage;
    Ref<SceneObject> _background;
    Ref<ClipPlayer> _pulseAnimation;
    Ref<PressReceiver> _raycaster;
    Ref<Image> _buttonImage;
    Sprite _fillPrep, _fillPay, _fillOrder;
    Ref<SceneObject> _goEmojiBg, _goEmojiHappy, _goEmojiAngry;
    /// Over a table it lies between the guests like a plate. Cooks stand close together, so theirs is smaller still,
    /// and above their hats.
    Ref<UiRect> _holder;
    float _tableScale = 1, _staffScale = 1, _staffLift = 0;

    EPopupType _type = EPopupType::NULL_;
    Ref<ITimedEvent> _timedEvent;
    /// The timed event, when that is a table.
    Ref<Tile> _table;
    Tween _sequence, _scaleOut;
    bool _isShowing = false;
    bool _isAnimatingIn = false;
    bool _unhappy = false;

    FIELDS(WorldBubble, _amountText, _amountTag, _progressBar, _progressBarBoost, _iconImage, _iconPayingImage,
           _iconManagerImage, _background, _pulseAnimation, _raycaster, _buttonImage, _fillPrep, _fillPay, _fillOrder,
           _goEmojiBg, _goEmojiHappy, _goEmojiAngry, _holder, _tableScale, _staffScale, _staffLift)
    HANDLERS(BtnOnPressed)
};
