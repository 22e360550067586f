#include "flow/map/CafeOnMap.h"

#include <utility>

#include "economy/currency/CurrencyController.h"
#include "economy/currency/OfflineEarningsController.h"
#include "economy/happiness/HappinessController.h"
#include "flow/GameController.h"
#include "flow/map/MapController.h"
#include "gamedata/CafeData.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/input/Pointers.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/sound/SoundSource.h"
#include "platform/ui/RichText.h"
#include "platform/world/ParticleEffect.h"
#include "screens/hud/map/ScreenMap.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tutorial/FtueController.h"
#include "ui/AmountTexts.h"
#include "ui/PlainText.h"
#include "ui/sound/SoundFacade.h"

using GameDefines::ECafe;

REGISTER(CafeOnMap)

namespace {
constexpr float MARKER_TWEEN_SECONDS = 0.75f;
constexpr char SOUND_TAP[] = "INTERACT", SOUND_FIREWORKS[] = "FIREWORKS";

Tween BounceIn(SceneObject& object, Vec3 scale) {
    object.SetActive(true);
    object.SetLocalScale(Vec3(0));
    return Tween::Scale(object, scale, MARKER_TWEEN_SECONDS).Eased(Ease::OUT_BOUNCE);
}
}  // namespace

void CafeOnMap::OnCreate() {
    Component::OnCreate();
    _myData = CafeData::LoadCafeData(_cafe);
    if (!_myData) return;
    _isUnlocked = GameController::IsCafeUnlocked(_cafe) || _myData->_pCost() == 0;
    if (_cafeNameText) _cafeNameText->SetText(AsPlainText(_myData->_pName()));
    if (_lockedCrate) _lockedCrate->SetActive(!_isUnlocked);
    if (_cafeObject) {
        _cafeOriginalScale = _cafeObject->LocalScale();
        _cafeObject->SetActive(_isUnlocked);
    }
    if (_uiCanvas) {
        _originalUiScale = _uiCanvas->LocalScale().x;
        _uiCanvas->SetActive(false);
    }
    if (_crateBounceAnimation && !_isUnlocked) StartRoutine(BounceCrateIfAffordable());
}

Routine CafeOnMap::BounceCrateIfAffordable() {
    // The balances are loaded by a start-up job.
    co_await WaitWhile([] { return MapController::_pIsCovered(); });
    const Ref<CurrencyController> currency = CurrencyController::_pInstance();
    if (currency && (currency->HasMoney(_myData->_pCost()) || currency->HasGold(_myData->_pCostGold())))
        _crateBounceAnimation->Play();
}

void CafeOnMap::OnEnable() {
    Component::OnEnable();
    if (IsAwaitingUnlock()) CallCamera();
}

void CafeOnMap::OnUpdate() {
    Component::OnUpdate();
    const Ref<OfflineEarningsController> offline = OfflineEarningsController::_pInstance();
    if (!_isFocused || !_offlineEarningsText || !offline) return;
    double earnings = 0;
    const bool isAnyWaiting = offline->TryCalculateOfflineEarningsForCafe(_myData, earnings);
    // A "0" under the name would look like an empty purse.
    _offlineEarningsText->Object().Parent()->SetActive(isAnyWaiting);
    if (isAnyWaiting) _offlineEarningsText->SetText(MoneyText(earnings));
}

bool CafeOnMap::IsAwaitingUnlock() const {
    return HappinessController::_pIsCafeAwaitingUnlock() && HappinessController::_pCafeAwaitingUnlock() == _cafe;
}

// ---- the camera comes and goes

void CafeOnMap::OnPointerUp(const PointerEvent&) {
    if (FtueController::IsModuleRunning(FtueModuleBase::EModuleType::LAPLAND) && _cafe != ECafe::LAPLAND) return;
    // The globe follows the finger, so a drag that began on a café also ends on it.
    if (!_isValidClick || Pointers::HasMoved() || MapController::_pIsCafeFocused()) return;
    if (SoundFacade::_pExists()) SoundFacade::_pInstance()->PlayOneShotSFX(SOUND_TAP);
    CallCamera();
    _OnCafePressed->Raise();
    _isFocused = true;
}

void CafeOnMap::CallCamera() {
    MapController::MoveCameraToCafe(*this, Callback<>::To<&CafeOnMap::OnCameraReached>(*this));
}

void CafeOnMap::OnCameraReached() {
    const Ref<ScreenMap> screen = ScreenMap::_pInstance();
    if (_isComingSoon) {
        if (screen) screen->ShowIsComingSoon();
        return;
    }
    if (_isUnlocked) {
        ShowOpenCafe();
    } else if (IsAwaitingUnlock()) {
        ClaimWonCafe();
    } else if (!HappinessController::IsRewardItem(_cafe)) {
        MapController::ShowCafePurchaseInfo();
    } else if (screen) {
        screen->ShowPlayToUnlock();
    }
    _OnCameraReachedCafe->Raise();
}

void CafeOnMap::ShowOpenCafe() {
    // Or the camera would come here by itself at every visit of the map.
    if (IsAwaitingUnlock()) HappinessController::_pCafeAwaitingUnlock(ECafe::NULL_);
    MapController::ShowCafeInfo();
    AnimateInUi();
    PlayFocusedAnimation();
    PlayFireworksSfx();
}

void CafeOnMap::PlayFocusedAnimation() {
    if (_focusedAnimation) _focusedAnimation->Play();
}

void CafeOnMap::AnimateInUi() {
    if (!_uiCanvas) return;
    _uiSequence.Kill();
    _uiSequence = BounceIn(*_uiCanvas, Vec3(_originalUiScale));
}

void CafeOnMap::AnimateOutUi() {
    _isFocused = false;
    if (_focusedAnimation) {
        _focusedAnimation->Stop();
        _focusedAnimation->Rewind();
    }
    StopFireworksSfx();
    _sequence.Kill();
    if (_cafeObject) _cafeObject->SetLocalScale(_cafeOriginalScale);
    if (!_uiCanvas) return;
    _uiSequence.Kill();
    _uiSequence = Tween::Scale(*_uiCanvas, 0, MARKER_TWEEN_SECONDS).OnComplete(*this, [this] {
        _uiCanvas->SetActive(false);
        _uiCanvas->SetLocalScale(Vec3(_originalUiScale));
    });
}

// ---- unlocking

void CafeOnMap::ClaimWonCafe() {
    HappinessController::_pCafeAwaitingUnlock(ECafe::NULL_);
    Unlock();
    MapController::ShowCafeInfo();
    SaveAsUnlocked();
}

void CafeOnMap::Unlock() {
    _isUnlocked = true;
    if (_pfxCafeUnlocked) _pfxCafeUnlocked->Play();
    PlayFireworksSfx();
    if (_lockedCrate) _lockedCrate->SetActive(false);
    if (_burstingCrate) _burstingCrate->SetActive(true);
    GrowHouse();
    AnimateInUi();
}

void CafeOnMap::GrowHouse() {
    if (!_cafeObject) return;
    _sequence = BounceIn(*_cafeObject, _cafeOriginalScale);
    _sequence.OnComplete(Callback<>::To<&CafeOnMap::PlayFocusedAnimation>(*this));
}

void CafeOnMap::SaveAsUnlocked() const {
    GameController::UnlockCafe(_cafe);
    GameController::SaveUnlockedCafes();
    OnApplicationPauseManager::SaveNow();
}

void CafeOnMap::PlayFireworksSfx() {
    if (!_pfxCafeUnlocked || !_pfxCafeUnlocked->IsPlaying() || _audioSource || !SoundFacade::_pExists()) return;
    _audioSource = SoundFacade::_pInstance()->PlayLoopingSFX(SOUND_FIREWORKS);
}

void CafeOnMap::StopFireworksSfx() {
    if (std::exchange(_audioSource, {}) && SoundFacade::_pExists())
        SoundFacade::_pInstance()->StopAllLoopingAudioByGroupName(SOUND_FIREWORKS);
}
