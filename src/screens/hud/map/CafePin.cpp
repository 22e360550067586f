#include "screens/hud/map/CafePin.h"

#include <algorithm>

#include "economy/currency/CurrencyController.h"
#include "economy/happiness/HappinessController.h"
#include "flow/map/CafeOnMap.h"
#include "flow/map/MapController.h"
#include "gamedata/CafeData.h"
#include "platform/frame/Clock.h"
#include "platform/input/Screen.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiCamera.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "screens/Elements.h"
#include "tutorial/FtueController.h"
#include "ui/AmountTexts.h"
#include "ui/PlainText.h"

REGISTER(CafePin)

namespace {
constexpr float PIN_FADE_SECONDS = 0.25f;
/// The range of facings over which a pin fades.
constexpr float PIN_RIM_WIDTH = 0.12f;
/// In metres. Seen from above, a café reaches so far beyond its middle.
constexpr float PIN_CAFE_RADIUS = 2.4f;
/// In canvas units.
constexpr float PIN_SCREEN_MARGIN = 12;
}  // namespace

void CafePin::OnCreate() {
    Component::OnCreate();
    _data = CafeData::LoadCafeData(_cafe);
    for (const Ref<CafeOnMap>& marker : ObjectRegistry::FindAll<CafeOnMap>()) {
        if (marker->_pCafe() == _cafe) _marker = marker;
    }
}

void CafePin::OnLateUpdate() {
    Component::OnLateUpdate();
    const Ref<Camera> camera = Camera::Main();
    if (!camera || !_data || !_marker || !_marker->IsActiveAndEnabled()) return;

    const bool isInOrbit = !MapController::_pIsCafeFocused() && !FtueController::_pIsFtueModuleActive();
    const float step = Clock::Delta() / PIN_FADE_SECONDS;
    _orbitShare = std::clamp(_orbitShare + (isInOrbit ? step : -step), 0.0f, 1.0f);
    const float alpha = _orbitShare * std::clamp((Facing(*camera) - _leastFacing) / PIN_RIM_WIDTH, 0.0f, 1.0f);
    _group->SetAlpha(alpha);
    _group->SetTakesPresses(alpha == 1);
    _group->Object().SetActive(alpha > 0);
    if (alpha == 0) return;
    ShowState();
    MoveToCafe(*camera);
}

float CafePin::Facing(const Camera& camera) const {
    return glm::dot(_marker->Object().Up(), glm::normalize(camera.Position() - _marker->Position()));
}

void CafePin::MoveToCafe(const Camera& camera) {
    const float height = _lift - PIN_CAFE_RADIUS * std::max(Facing(camera), 0.0f);
    Vec2 place(camera.ToScreen(_marker->Position() + camera.Object().Up() * height));
    const float reach = (UiRect::Of(*_board).Width() / 2 + PIN_SCREEN_MARGIN) * UiCamera::PixelsPerUnit();
    place.x = std::max(reach, std::min(place.x, Screen::Size().x - reach));
    SetPosition(UiCamera::ToWorld(place));
}

void CafePin::ShowState() {
    const bool isComingSoon = _marker->_pIsComingSoon();
    const bool isLocked = !isComingSoon && !_marker->_pIsUnlocked();
    const bool isForSale = isLocked && !HappinessController::IsRewardItem(_cafe);
    _nameText->SetText(AsPlainText(_data->_pName()));
    _comingSoonTag->SetActive(isComingSoon);
    _openTag->SetActive(!isComingSoon && !isLocked);
    _toBeWonTag->SetActive(isLocked && !isForSale);
    Elements::SetActive(_priceTag, isForSale);
    if (!isForSale) return;

    const Ref<CurrencyController> currency = CurrencyController::_pInstance();
    _priceTag->SetSprite(currency && currency->HasTotalMoney(_data->_pCost()) ? _affordableTag : _tooDearTag);
    _priceText->SetText(MoneyText(_data->_pCost()));
}

void CafePin::OnPointerEnter(const PointerEvent& event) {
    if (_marker) _marker->OnPointerEnter(event);
}

void CafePin::OnPointerExit(const PointerEvent& event) {
    if (_marker) _marker->OnPointerExit(event);
}

void CafePin::OnPointerUp(const PointerEvent& event) {
    if (_marker) _marker->OnPointerUp(event);
}
