#pragma once

#include "gamedata/GameDefines.h"
#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Routine.h"
#include "platform/frame/Tween.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class CafeData;
class ClipPlayer;
class ParticleEffect;
class RichText;
class SoundSource;

/// A café's marker on the globe: its house, or a crate while it is locked. When the camera has come, it chooses the
/// panel that the map shows.
class CafeOnMap final : public Component {
public:
    static inline PerRun<Event<>> _OnCafePressed;
    /// Not for a café that is coming soon.
    static inline PerRun<Event<>> _OnCameraReachedCafe;

    GameDefines::ECafe _pCafe() const { return _cafe; }
    Ref<SceneObject> _pCameraPoint() const { return _cameraPoint; }
    Ref<SceneObject> _pCafeObject() const { return _cafeObject; }
    bool _pIsUnlocked() const { return _isUnlocked; }
    bool _pIsComingSoon() const { return _isComingSoon; }

    /// The house comes out of its crate, with fireworks.
    void Unlock();
    /// Together with whatever was paid for it.
    void SaveAsUnlocked() const;
    /// The camera leaves.
    void AnimateOutUi();
    void StopFireworksSfx();

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnPointerEnter(const PointerEvent&) override { _isValidClick = true; }
    void OnPointerExit(const PointerEvent&) override { _isValidClick = false; }
    void OnPointerUp(const PointerEvent& event) override;

private:
    Routine BounceCrateIfAffordable();
    bool IsAwaitingUnlock() const;
    void CallCamera();
    void OnCameraReached();
    void ShowOpenCafe();
    void ClaimWonCafe();
    void GrowHouse();
    void PlayFocusedAnimation();
    void AnimateInUi();
    void PlayFireworksSfx();

    GameDefines::ECafe _cafe = GameDefines::ECafe::NULL_;
    /// It can be neither entered nor bought.
    bool _isComingSoon = false;
    Ref<ClipPlayer> _focusedAnimation, _crateBounceAnimation;
    Ref<SceneObject> _cameraPoint, _uiCanvas, _cafeObject, _lockedCrate;
    /// Takes the crate's place for the moment in which it flies apart.
    Ref<SceneObject> _burstingCrate;
    Ref<ParticleEffect> _pfxCafeUnlocked;
    Ref<RichText> _offlineEarningsText, _cafeNameText;

    Ref<CafeData> _myData;
    Ref<SoundSource> _audioSource;
    /// Of the house, and of the name board.
    Tween _sequence, _uiSequence;
    Vec3 _cafeOriginalScale{1};
    float _originalUiScale = 1;
    bool _isUnlocked = false;
    bool _isFocused = false;
    /// The finger is over it.
    bool _isValidClick = false;

    FIELDS(Component, _cafe, _isComingSoon, _focusedAnimation, _crateBounceAnimation, _cameraPoint, _uiCanvas,
           _cafeObject, _lockedCrate, _burstingCrate, _pfxCafeUnlocked, _offlineEarningsText, _cafeNameText)
};
