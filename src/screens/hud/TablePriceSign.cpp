#include "screens/hud/TablePriceSign.h"

#include <fmt/format.h>

#include <algorithm>

#include "cafe/CafeController.h"
#include "cafe/areas/WorldTaps.h"
#include "cafe/bubbles/WorldBubble.h"
#include "cafe/tables/Tile.h"
#include "flow/camera/CameraController.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiCamera.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "screens/Elements.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/panels/PanelParts.h"
#include "screens/hud/panels/PanelPayments.h"
#include "tutorial/FtueController.h"
#include "ui/AmountTexts.h"
#include "ui/localisation/LocalisationFacade.h"

REGISTER(TablePriceSign)

namespace {
constexpr float SIGN_FADE_SECONDS = 0.15f;
/// In metres: the sign's width, and its tip as seen from the middle of the place.
constexpr float SIGN_WIDTH = 3.9f;
constexpr Vec3 SIGN_TIP{0, 0, -1.1f};
}  // namespace

void TablePriceSign::OnCreate() {
    Component::OnCreate();
    LocalisationFacade::_pOnTextRefresh().Add<&TablePriceSign::ForgetOffer>(*this);
}

void TablePriceSign::OnPressed() {
    if (!_place) return;
    // Who has just hurried an order may want a table, too.
    CameraController::UnblockWorldTaps();
    _place->OnPressed();
}

void TablePriceSign::OnLateUpdate() {
    Component::OnLateUpdate();
    if (!_place) ChoosePlace();
    _sign->Object().SetActive(static_cast<bool>(_place));
    if (!_place) return;

    const bool isWanted = MoveOver(*_place) && !_place->IsBought() && IsCafeInFreeView();
    if (isWanted) ShowOffer();
    if (!isWanted && _group->TakesPresses()) ScreenCafeRoot::_pInstance()->ShieldPlaceOf(*_sign);
    _group->SetTakesPresses(isWanted);
    const float step = Clock::UnscaledDelta() / SIGN_FADE_SECONDS;
    _group->SetAlpha(std::clamp(_group->Alpha() + (isWanted ? step : -step), 0.0f, 1.0f));
    if (!isWanted && _group->Alpha() == 0) _place = nullptr;
}

bool TablePriceSign::IsCafeInFreeView() {
    return CafeController::_pExists() && !FtueController::_pIsFtueModuleActive() && !CameraController::_pIsFocused() &&
           !WorldTaps::IsCameraPanning();
}

void TablePriceSign::ChoosePlace() {
    if (!IsCafeInFreeView()) return;
    const std::vector<Ref<Tile>>& places = CafeController::_pInstance()->_pTiles();
    const auto found =
        std::ranges::find_if(places, [this](const Ref<Tile>& place) { return !place->IsBought() && MoveOver(*place); });
    if (found != places.end()) _place = *found;
}

bool TablePriceSign::MoveOver(const Tile& place) {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return false;
    const Vec3 onFloor = place.Position() + SIGN_TIP;
    const Vec3 tip = camera->ToScreen(onFloor);
    if (tip.z <= 0) return false;

    const Vec2 fullSize = _sign->Size() * UiCamera::PixelsPerUnit();
    const float width = camera->ToScreen(onFloor + camera->Object().Right() * SIGN_WIDTH).x - tip.x;
    const float scale = std::min(width / fullSize.x, 1.0f);
    _sign->SetPosition(UiCamera::ToWorld(Vec2(tip)));
    _sign->Object().SetLocalScale(Vec3(scale));
    Get<Canvas>()->SetSortingOrder(WorldBubble::SortOrderAt(place.Position()));

    const Vec2 size = fullSize * scale;
    const Rect room = UiRect::Of(Object()).ScreenRect();
    return tip.x - size.x / 2 >= room.x && tip.x + size.x / 2 <= room.x + room.width && tip.y >= room.y &&
           tip.y + size.y <= room.y + room.height;
}

void TablePriceSign::ShowOffer() {
    const double price = _place->GetAreaUpgradeCost();
    const bool isAffordable = PanelPayments::HasMoney(price);
    _face->SetSprite(Panels::FaceFor(Panels::Price::MONEY, isAffordable));
    _tail->SetSprite(isAffordable ? _affordableTail : _tooDearTail);

    const int number = CafeController::NumOfTablesPurchased() + 1;
    if (number == _shownNumber && price == _shownPrice) return;
    _shownNumber = number;
    _shownPrice = price;
    _nameText->SetText(fmt::format("{} {}", Elements::Localised("AREAS_TABLES_TABLE_TITLE"), number));
    _priceText->SetText(price == 0 ? Elements::Localised("SHARED_FREE") : MoneyText(price));
}
