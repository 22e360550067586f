/*
 * Shows progress towards the next happiness reward and leads to the reward road. Events and
 * enabling run UpdateVisuals, which moves the fill and sets the bar's ready state. Apart from
 * that, OnUpdate works out each frame whether the bar and its claim button may be seen, and
 * OnBtnClaim relies on the answer it left behind.
 */
#include "screens/hud/HappinessBar.h"

#include "cafe/CafeController.h"
#include "cafe/CafeSound.h"
#include "economy/happiness/HappinessController.h"
#include "flow/GameController.h"
#include "gamedata/FeatureController.h"
#include "gamedata/GameData.h"
#include "platform/animation/Animator.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Image.h"
#include "screens/ScreenQueries.h"
#include "screens/overlays/progression/ScreenOverlayHappinessRewardRoad.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "tutorial/FtueController.h"

REGISTER(HappinessBar)

const int HappinessBar::ANIMTRIG_ADD = Animator::Id("Add");
const int HappinessBar::ANIMTRIG_REMOVE = Animator::Id("Remove");
const int HappinessBar::ANIMTRIG_RESET = Animator::Id("Reset");
const int HappinessBar::ANIMTRIG_APPEAR = Animator::Id("Appear");
const int HappinessBar::ANIMBOOL_READY = Animator::Id("Ready");

namespace {
constexpr float HAPPINESS_FILL_SECONDS = 0.3f;
}

Vec3 HappinessBar::_pPosClaimButton() const { return _goClaimButton ? _goClaimButton->Position() : Position(); }

void HappinessBar::OnCreate() {
    Component::OnCreate();
    // The first ShowFill is compared with the fill that the picture has in the scene, so an equal
    // value starts no animation.
    if (_imgBarFill) _fill = _imgBarFill->FillAmount();
    HappinessController::_OnHappinesssValueUpdated->Add<&HappinessBar::UpdateVisuals>(*this);
    CafeController::_OnCafeManagerInitialised->Add<&HappinessBar::UpdateVisuals>(*this);
}

void HappinessBar::OnStart() {
    Component::OnStart();
    if (!FeatureController::IsFeatureHappiness()) _visibleRoot->SetActive(false);
}

void HappinessBar::OnEnable() {
    Component::OnEnable();
    UpdateVisuals();
}

void HappinessBar::OnDisable() {
    if (_goClaimButton) _goClaimButton->SetActive(false);
    Component::OnDisable();
}

void HappinessBar::UpdateVisuals() {
    const bool isFeatureOn = FeatureController::IsFeatureHappiness();
    Object().SetActive(isFeatureOn);
    const Ref<HappinessController> happiness = HappinessController::_pInstance();
    if (!isFeatureOn || !happiness) return;
    if (_imgBarFill) ShowFill(happiness->_pLevelProgressNormalised());
    _animsBar->SetBool(ANIMBOOL_READY, IsRewardReady());
}

void HappinessBar::ShowFill(float fill) {
    // The comparison is with the target and not with the picture, so an update with the same value
    // in mid-glide neither fires a trigger nor starts the glide again. From 0.4 to 0.6 fires Add,
    // from 0.6 to 0.1 Remove.
    if (fill == _fill) return;
    _animsBar->SetTrigger(fill > _fill ? ANIMTRIG_ADD : ANIMTRIG_REMOVE);
    _fill = fill;
    // Without this, two glides would set the same fill amount.
    _fillTween.Kill();
    _fillTween = Tween::To<&Image::FillAmount, &Image::SetFillAmount>(*_imgBarFill, fill, HAPPINESS_FILL_SECONDS);
}

// Without game data the answer is no, so the bar stays hidden until there is some. A disabled
// lesson hides it too, even if the player has completed it.
bool HappinessBar::IsUnlocked() {
    constexpr auto LESSON = FtueModuleBase::EModuleType::UPGRADE_TABLE;
    const Ref<GameData> gameData = GameController::_pGameData();
    return gameData && !gameData->IsFTUEModuleDisabled(LESSON) && FtueController::IsFtueModuleComplete(LESSON) &&
           FeatureController::IsFeatureHappiness();
}

bool HappinessBar::IsRewardReady() {
    const Ref<HappinessController> happiness = HappinessController::_pInstance();
    return happiness && happiness->_pReadyForLevelUp();
}

void HappinessBar::OnUpdate() {
    Component::OnUpdate();
    const auto road = ScreenOverlayHappinessRewardRoad::_pInstance();
    _shouldShowVisuals = IsUnlocked();
    _shouldShowButton = _shouldShowVisuals && IsRewardReady() && road && !road->_pIsShowing();

    // The button's own state is compared, so the trigger fires on a change and not in each frame,
    // and a button that OnDisable switched off can come back.
    if (_goClaimButton && _goClaimButton->IsActive() != _shouldShowButton) {
        _goClaimButton->SetActive(_shouldShowButton);
        AnimateButton();
    }
    if (_visibleRoot->IsActive() != _shouldShowVisuals) {
        _visibleRoot->SetActive(_shouldShowVisuals);
        if (_shouldShowVisuals) AnimateButton();
    }
}

void HappinessBar::AnimateButton() {
    if (_animsButton) _animsButton->SetTrigger(_shouldShowButton ? ANIMTRIG_APPEAR : ANIMTRIG_RESET);
}

void HappinessBar::OnBtnClaim() {
    // The test is for the bar and not for the button, so a press can open the road before a reward
    // is ready.
    if (!_shouldShowVisuals || FtueController::IsOtherModuleRunning(FtueModuleBase::EModuleType::HAPPINESS_1)) return;
    PlayCafeSound("INTERACT");
    _OnClaimButtonPressed->Raise();
    ScreenBaseProject::CloseAllOverlayScreens();
    TryShowOverlay<ScreenOverlayHappinessRewardRoad>();
    ProjectAnalyticsFacade::OnTrophyRoadPressed();
}
