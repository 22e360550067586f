#pragma once

#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Tween.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class ClipPlayer;
class RichText;
class UiRect;

/// A tab at the HUD's edge that offers a boost for an advert. BoostTabController says when.
class BoostTabUI final : public Component {
public:
    /// With the sibling index of a tab that has gone.
    static inline PerRun<Event<int>> _OnHideTab;

    GameDefines::EBoostType _pType() const { return _type; }
    bool _pIsActive() const { return _isActive; }

    /// Gone at once.
    void Initialise();
    void Show();
    void Hide(Callback<> onHideComplete = {});
    void OnPressed();

    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    static constexpr float TAB_MOVE_DURATION = 1, TAB_SHOW_DURATION = 0.75f, TAB_HIDE_DURATION = 0.25f;
    static constexpr char ANIMATION_PULSE_NAME[] = "AdTabPulse";
    /// In its last seconds it pulses faster.
    static constexpr float HURRY_SECONDS = 10, HURRY_PULSE_SPEED = 2;

    void OnHideTab(int index);

    GameDefines::EBoostType _type = GameDefines::EBoostType::SPEED_BOOST;
    Ref<UiRect> _buttonRect;
    Ref<RichText> _txtExpiryTime;
    Ref<ClipPlayer> _animation;

    /// And not on its way out.
    bool _isShown = false;
    bool _isActive = false;
    GameDefines::ECafe _cafe = GameDefines::ECafe::NULL_;
    float _secondsRemaining = 0;
    Tween _sequence;

    FIELDS(Component, _type, _buttonRect, _txtExpiryTime, _animation)
    HANDLERS(OnPressed)
};
