/*
 * Drives a sign through its states by watching a named countdown. OnStart makes the sign IDLE and
 * looks up the boost with its event id; from then on OnUpdate compares the countdown with the
 * state in every frame and moves on to ACTIVE, COOLDOWN or back to IDLE. Changes of state pass
 * through SetState, which shows the fitting panel and notes when a rest ends. A tap only opens the
 * offer and changes no state, so a granted boost is noticed through its countdown. Subclasses
 * replace the virtual methods to offer something else.
 */
#include "economy/buffs/Billboard.h"

#include "cafe/CafeSound.h"
#include "economy/buffs/BuffModifier.h"
#include "economy/buffs/BuffModifierController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Clock.h"
#include "platform/input/Pointers.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Control.h"
#include "platform/ui/Image.h"
#include "platform/world/ModelRenderer.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/overlays/adverts/ScreenOverlayAdPlacementSpeedBoost.h"
#include "tutorial/FtueController.h"
#include "ui/haptics/HapticManager.h"

REGISTER(Billboard)

void Billboard::OnCreate() {
    Component::OnCreate();
    FtueController::_OnModuleStart->Add<&Billboard::OnFtueModuleStart>(*this);
    FtueController::_OnModuleFinish->Add<&Billboard::OnFtueModuleFinish>(*this);
    _originalScale = Object().LocalScale();
}

void Billboard::OnStart() {
    Component::OnStart();
    // Comes before Initialise, which makes the sign ACTIVE when a boost is still running from
    // earlier.
    SetState(EState::IDLE);
    Initialise();
}

void Billboard::Initialise() {
    if (!GameController::_pCurrentCafeData()) return;
    _cafe = GameController::_pCurrentCafeData()->_pCafe();
    _eventId = FindBoost(_cafe);
    if (IsBoostRunning()) StartBillboard();
}

// ---- what it offers

std::string Billboard::FindBoost(GameDefines::ECafe cafe) {
    const GameDefines::EBuffModifierType type = ScreenOverlayAdPlacementSpeedBoost::ModifierType();
    _modifier = BuffModifierController::GetModifier(type);
    return BuffModifierController::GetEventId(cafe, type);
}

std::optional<float> Billboard::FullSeconds() const {
    return _modifier ? std::optional(static_cast<float>(_modifier->_pMax())) : std::nullopt;
}

void Billboard::ShowOffer() const { TryShowOverlay<ScreenOverlayAdPlacementSpeedBoost>(); }

bool Billboard::IsBoostRunning() const { return TimedEventController::IsTimedEventActive(_eventId); }

// ---- its states

void Billboard::OnUpdate() {
    Component::OnUpdate();
    // A countdown whose full length is unknown counts as no boost, and an active sign then goes to
    // rest.
    if (const std::optional<float> fullSeconds = IsBoostRunning() ? FullSeconds() : std::nullopt) {
        if (_state != EState::ACTIVE) StartBillboard();
        if (_progressBar)
            _progressBar->SetFillAmount(TimedEventController::GetTimedEventNormalised(_eventId, *fullSeconds));
    } else {
        StartCooldown();
    }
    // Both tests read the state that the block above has left, so neither applies while the boost
    // keeps the sign ACTIVE.
    const bool hasRested = _state == EState::COOLDOWN && Clock::RealTime() > _coolDownTime;
    // A lesson that is cancelled tells nobody of its end.
    const bool isFreed = _state == EState::DISABLED && !FtueController::_pBlockAdsAndBoosts();
    if (hasRested || isFreed) SetState(EState::IDLE);
}

void Billboard::StartBillboard() {
    Object().SetLocalScale(_originalScale);
    if (_animation) _animation->Play(ANIMATION_CLIP_PULSE);
    SetState(EState::ACTIVE);
    if (IsScreenShowing<ScreenLayerMainHUD>())
        ScreenLayerMainHUD::_pInstance()->HideBoostTab(GameDefines::EBoostType::SPEED_BOOST);
}

void Billboard::StartCooldown() {
    // OnUpdate calls this in every frame without a boost. Only an active sign may pass, or the end
    // of the rest would be pushed back again and again.
    if (_state != EState::ACTIVE) return;
    if (_animation && _animation->IsPlaying(ANIMATION_CLIP_PULSE)) {
        _animation->Rewind();
        _animation->Stop();
    }
    SetState(EState::COOLDOWN);
}

void Billboard::SetState(EState state) {
    _state = state;
    Elements::SetActive(_readyRect, state == EState::IDLE);
    Elements::SetActive(_cooldownRect, state == EState::COOLDOWN);
    Elements::SetActive(_progressBarRect, state == EState::ACTIVE);
    // A rest of 30 seconds that begins at 100 ends at 130. Without game data the earlier end
    // stays, and the rest is over at the next check.
    if (const Ref<GameData> data = GameController::_pGameData(); data && state == EState::COOLDOWN)
        _coolDownTime = Clock::RealTime() + data->_pBillboardCooldownTime();
    UpdateGlimmer();
}

void Billboard::UpdateGlimmer() {
    // Only the state in which TakesTap accepts a tap has the glimmer.
    if (_renderer) _renderer->SetGlimmer(_state == EState::IDLE ? 1 : 0);
}

void Billboard::OnFtueModuleStart(FtueModuleBase& module) {
    // If the boost is running, the next OnUpdate makes the sign ACTIVE again.
    if (module._pBlockAdsAndBoosts()) SetState(EState::DISABLED);
}

// ---- a tap

bool Billboard::TakesTap() const {
    if (FtueController::_pBlockAdsAndBoosts()) return false;
    if (ScreenCafeRoot::_pExists() && !IsScreenOnTop<ScreenCafeRoot>()) return false;
    // The café follows a dragging finger, which is therefore lifted over the sign that it came down on.
    if (Pointers::HasMoved()) return false;
    // The state follows the countdown only in OnUpdate, so both are asked: a boost granted a
    // moment ago refuses the tap while the state is still IDLE.
    return !Control::Selected() && _state == EState::IDLE && GameController::_pCurrentCafeData() && !IsBoostRunning();
}

void Billboard::OnPointerClick(const PointerEvent&) {
    if (!TakesTap()) return;
    HapticManager::DoHaptic(eHapticType::SELECTION);
    PlayCafeSound("INTERACT");
    ShowOffer();
    CameraController::OnUIButtonPressed();
}
