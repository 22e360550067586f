/*
 * Runs the café's own screen. Showing it opens the offers that are due and covers everything with
 * a loading picture, which OnUpdate takes away after a set time. Meanwhile it lends pooled bubbles
 * to the café: Display borrows one and lists it, OnLateUpdate keeps the listed ones over their
 * places in the world, and they leave the list through the Remove methods or all at once when the
 * screen is shown or left. Dialogues and tap shields are borrowed or copied below the same root
 * but are not in these lists.
 */
#include "screens/hud/ScreenCafeRoot.h"

#include <utility>

#include "cafe/bubbles/Dialogue.h"
#include "cafe/bubbles/EmojiBubble.h"
#include "cafe/bubbles/Popup.h"
#include "core/pools/ObjectPoolProject.h"
#include "core/singletons/Facades.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "flow/map/MapController.h"
#include "gamedata/CafeData.h"
#include "gamedata/FeatureController.h"
#include "gamedata/GlobalDefines.h"
#include "online/TruskBuildInfo.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Sequence.h"
#include "platform/input/Pointers.h"
#include "platform/object/Registration.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiCamera.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerLaplandTab.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "screens/hud/panels/CafeUpgradePanel.h"
#include "screens/overlays/adverts/ScreenOverlayApologeticFreeGold.h"
#include "screens/overlays/cafe/ScreenOverlayWelcomeBonus.h"
#include "tutorial/FtueTapCount.h"
#include "ui/UIData.h"
#include "ui/screens/ScreenFacade.h"

REGISTER(ScreenCafeRoot)

bool ScreenCafeRoot::_pIsShowingLoadingScreen() const { return _splashLoadCanvasGroup->Object().IsActive(); }

void ScreenCafeRoot::OnCreate() {
    WithInstance::OnCreate();
    _splashLoadCanvasGroup->Object().SetActive(true);
    if (_tapAnywhereRect) _tapAnywhereObj = _tapAnywhereRect->Object();
    if (_imgLogo) _imgLogo->SetSprite(UIData::GetLogoSprite());
    if (_imgLoadingBg) _imgLoadingBg->SetSprite(UIData::GetLoadingBackgroundSprite());
    if (_versionText) _versionText->SetText("v. " + TruskBuildInfo::_pBundleVersion());
}

void ScreenCafeRoot::OnNewScreensRegistered() {
    ScreenBaseProject::OnNewScreensRegistered();
    AddLayer(ScreenLayerTopMain::_pInstance());
    AddLayer(ScreenLayerMainHUD::_pInstance());
}

void ScreenCafeRoot::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    _camera = Camera::Main();
    ReturnBubblesToPools();
    ShowWelcomeOffer();
    ShowApologeticFreeGold();
    if (_tapAnywhereObj) _tapAnywhereObj->SetActive(false);
    // The offers opened above wait behind the loading picture. The count begins at 0 again, so
    // each showing of the screen gets the full display time.
    _splashLoadCanvasGroup->Object().SetActive(true);
    _loadingScreenStartShowTime = 0;
}

void ScreenCafeRoot::ShowWelcomeOffer() {
    const Ref<CafeData> cafe = GameController::_pCurrentCafeData();
    // The bonus is due when the map has asked for it or when an earlier one is still unclaimed.
    const bool isDue = MapController::_pShowCafeWelcomeBonus() || ScreenOverlayWelcomeBonus::IsUnclaimed();
    if (cafe && cafe->_pWelcomeBonus() > 0 && isDue) TryShowOverlay<ScreenOverlayWelcomeBonus>();
    // The map's request is dropped even if nothing could be shown, so it counts for one showing. A
    // bonus left unclaimed still comes back through the other condition.
    MapController::_pShowCafeWelcomeBonus(false);
}

void ScreenCafeRoot::ShowApologeticFreeGold() {
    const Ref<GameController> game = GameController::_pInstance();
    if (!game || !game->_pShowApologeticFreeGoldScreenWhenCan()) return;
    // The request is cleared whether or not the overlay opens, so it is tried once.
    game->_pShowApologeticFreeGoldScreenWhenCan(false);
    TryShowOverlay<ScreenOverlayApologeticFreeGold>();
}

void ScreenCafeRoot::OnExitScreen() {
    ScreenBaseProject::OnExitScreen();
    ReturnBubblesToPools();
    // The picture is already up when the screen is next shown, so the café is not seen before it
    // is ready.
    _splashLoadCanvasGroup->Object().SetActive(true);
}

void ScreenCafeRoot::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    UpdateTapAnywhereAnimation();
    if (_pIsShowingLoadingScreen()) UpdateLoadingScreen();
    UpdateLaplandTab();
}

void ScreenCafeRoot::UpdateLaplandTab() {
    const Ref<ScreenLayerLaplandTab> tab = ScreenLayerLaplandTab::_pInstance();
    // In Lapland itself the tab is left as it is, neither added nor removed.
    if (!tab || GameController::_pCurrentCafe() == GameDefines::ECafe::LAPLAND) return;
    const bool isSeason = TimedEventController::IsTimedEventActive(GlobalDefines::LAPLAND_CAFE_EVENT_ID);
    // This runs in each frame, so the tab comes and goes with the event even while the player
    // stays in the café. The check for showing keeps the layer from being added again and again.
    if (isSeason && !tab->_pIsShowing()) AddLayer(tab);
    if (!isSeason && tab->_pIsShowing()) RemoveLayer(tab);
}

void ScreenCafeRoot::UpdateLoadingScreen() {
    TurnSpinner(_spinner);
    _loadingScreenStartShowTime += Clock::Delta();
    if (_loadingScreenStartShowTime < LOADING_SCREEN_DISPLAY_TIME) return;
    _splashLoadCanvasGroup->Object().SetActive(false);
    // A new café's welcome has been waiting below.
    if (!IsScreenOnTop<ScreenCafeRoot>()) Pointers::NoteArrival();
}

void ScreenCafeRoot::OnLateUpdate() {
    ScreenBaseProject::OnLateUpdate();
    // By now the frame's ordinary updates are done, so a bubble does not trail behind what they
    // moved.
    for (const Ref<Popup>& popup : _activePopups) MoveOverWorldPosition(popup);
    for (const Ref<EmojiBubble>& bubble : _activeEmojiBubs) MoveOverWorldPosition(bubble);
}

void ScreenCafeRoot::MoveOverWorldPosition(Ref<WorldBubble> bubble) const {
    // Empty and inactive entries are skipped but stay in the list until they are removed.
    if (!bubble || !bubble->Object().IsActive()) return;
    if (Vec3 place; WorldToCanvasPoint(bubble->_pWorldPosition(), place)) bubble->SetPosition(place);
}

bool ScreenCafeRoot::WorldToCanvasPoint(Vec3 worldPosition, Vec3& canvasPoint) const {
    if (!_camera) return false;
    const Vec3 onScreen = _camera->ToScreen(worldPosition);
    // A point behind the camera would also get a place on the screen, so its depth must be
    // positive. The canvas point is only to be used when this returns true.
    return onScreen.z > 0 && Facades<ScreenFacade>::Instance()->ScreenToCanvasWorldPoint(Vec2(onScreen), canvasPoint);
}

Ref<SceneObject> ScreenCafeRoot::BorrowBelowPopupRoot(ePooledObjects pool, float scale) const {
    // The root is checked before the pool is asked, so no object is borrowed that would then have
    // no parent and nobody to return it.
    const Ref<SceneObject> object = _popupRoot ? ObjectPoolProject::GetObjectFromPool(pool) : nullptr;
    if (!object) return {};
    object->SetParent(&_popupRoot->Object(), SceneObject::Keep::LOCAL_TRANSFORM);
    object->SetPosition(_popupRoot->Position());
    // A pooled object may still have the scale of its last use, so it is set each time.
    object->SetLocalScale(Vec3(scale));
    return object;
}

// Empty when there is no root or the pool gives nothing, so callers must check. The bubble is
// initialised before it is listed, as OnLateUpdate will ask listed bubbles for their world
// position.
template <class Bubble>
Ref<Bubble> ScreenCafeRoot::Display(ePooledObjects pool, std::vector<Ref<Bubble>>& active) {
    const float scale =
        FeatureController::IsFeatureSpeedBoostMeter() ? POPUP_SCALE_TAP_ANYWHERE : POPUP_SCALE_TAP_POPUP;
    const Ref<SceneObject> object = BorrowBelowPopupRoot(pool, scale);
    if (!object) return {};
    const Ref<Bubble> bubble = object->Get<Bubble>();
    bubble->Initialise();
    active.push_back(bubble);
    return bubble;
}

Ref<Popup> ScreenCafeRoot::DisplayPopup() { return Display(ePooledObjects::POPUP, _activePopups); }
Ref<EmojiBubble> ScreenCafeRoot::DisplayEmojiBubble() {
    return Display(ePooledObjects::EMOJI_BUBBLE, _activeEmojiBubs);
}

void ScreenCafeRoot::RemovePopup(Ref<Popup> popup) { std::erase(_activePopups, popup); }
void ScreenCafeRoot::RemoveEmojiBubble(Ref<EmojiBubble> bubble) { std::erase(_activeEmojiBubs, bubble); }

// Lays a copy of the tap shield over the element's present place for half a second, so a tap meant
// for it does not reach what lies below. The shield does not follow if the element moves.
void ScreenCafeRoot::ShieldPlaceOf(const UiRect& element) const {
    constexpr float SHIELD_SECONDS = 0.5f;
    if (!_popupRoot || !_tapShield) return;
    const Rect place = element.ScreenRect();
    const Vec2 size(place.width, place.height);
    UiRect& shield = UiRect::Of(SceneObject::Copy(*_tapShield, &_popupRoot->Object()));
    shield.SetSize(size / UiCamera::PixelsPerUnit());
    // The rectangle is in pixels from its lower left corner, while the shield is placed by its
    // centre. One of 200 by 100 at (300, 400) gives the centre (400, 450), and at 50 pixels per
    // unit a size of 4 by 2.
    shield.SetPosition(UiCamera::ToWorld(Vec2(place.x, place.y) + size / 2.0f));
    // The wait must outlive a general stop of all tweens, or the shield would stay and go on
    // taking taps.
    Sequence().Wait(SHIELD_SECONDS).IgnoreKillAll().OnComplete(shield, [&shield] {
        SceneObject::Destroy(shield.Object());
    });
}

void ScreenCafeRoot::ReturnBubblesToPools() {
    // The list is emptied before the walk, so a bubble that calls RemovePopup on its way back
    // cannot change the list being walked. The other list is treated alike.
    for (const Ref<Popup>& popup : std::exchange(_activePopups, {})) {
        if (popup) popup->ReturnToPool();
    }
    for (const Ref<EmojiBubble>& bubble : std::exchange(_activeEmojiBubs, {})) {
        if (bubble) bubble->ReturnToPool();
    }
}

void ScreenCafeRoot::DisplayDialogueAtWorldPosition(const std::string& text, Vec3 worldPosition) {
    Vec3 place;
    if (!WorldToCanvasPoint(worldPosition, place)) return;
    // Dialogues are not in the lists that OnLateUpdate walks, so the line itself is told which
    // place to stay with.
    if (const Ref<Dialogue> line = DisplayDialogueAtUIPosition(text, place)) line->StayWith(worldPosition);
}

Ref<Dialogue> ScreenCafeRoot::DisplayDialogueAtUIPosition(const std::string& text, Vec3 uiPosition) {
    const Ref<SceneObject> object = BorrowBelowPopupRoot(ePooledObjects::DIALOGUE, 1);
    if (!object) return {};
    const Ref<Dialogue> dialogue = object->Get<Dialogue>();
    dialogue->Setup(text, uiPosition);
    return dialogue;
}

void ScreenCafeRoot::ShowCafeUpgradePanel(double costMoney, double costGold, Vec3 worldPosition,
                                          Callback<bool> onPurchased) {
    // Without a panel the callback is dropped and nobody hears of a purchase.
    if (_cafeUpgradePanel) _cafeUpgradePanel->Show(costMoney, costGold, worldPosition, std::move(onPurchased));
}

// Hidden bubbles stay active and listed, so they keep their places up to date and are right when
// they are shown again.
void ScreenCafeRoot::ShowBubbles(bool isShown) {
    CanvasGroup& bubbles = *_popupRoot->Object().Get<CanvasGroup>();
    bubbles.SetAlpha(isShown ? 1 : 0);
    bubbles.SetTakesPresses(isShown);
}

void ScreenCafeRoot::ShowFtueTapCount(int tapCount, int maxTapCount, Vec3 worldPosition) {
    if (_ftueTapCount) _ftueTapCount->Show(tapCount, maxTapCount, worldPosition);
}

void ScreenCafeRoot::PlayTapAnywhereAnimation(Vec3 position) {
    if (!_tapAnywhereObj || !_tapAnywhereAnimation) return;
    _tapAnywhereObj->SetActive(true);
    _tapAnywhereAnimation->Play();
    _tapAnywhereRect->SetPosition(position);
    // The flag makes OnUpdate watch for the end of the animation and switch the object off.
    // Another tap before that moves the same object to the new place.
    _isTapAnywhereAnimationPlaying = true;
    PlaySound("POP");
}

void ScreenCafeRoot::UpdateTapAnywhereAnimation() {
    // The flag is tested first. It is only set once the animation is known to exist, so the second
    // test cannot meet an empty reference.
    if (!_isTapAnywhereAnimationPlaying || _tapAnywhereAnimation->IsPlaying()) return;
    _tapAnywhereObj->SetActive(false);
    _isTapAnywhereAnimationPlaying = false;
}
