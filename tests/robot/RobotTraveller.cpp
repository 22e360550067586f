/*
 * Splits play among the cafés and steers over the globe one touch per call. NoteStay restarts the
 * clock when the open café changes, CafeThatIsDue compares that clock with a share of the round
 * trip, and SetOutFor stores the destination that repeated StepOnMap calls then work towards.
 * Entering a café clears the destination; a refusal changes it to VARI_REREDAR.
 */
#include "tests/robot/RobotTraveller.h"

#include <algorithm>
#include <vector>

#include "economy/offers/LaplandCafeController.h"
#include "flow/GameController.h"
#include "flow/map/CafeOnMap.h"
#include "flow/map/MapController.h"
#include "gamedata/GlobalDefines.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/ui/Button.h"
#include "platform/world/Camera.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/map/ScreenMap.h"
#include "tests/robot/RobotDiary.h"
#include "tests/robot/RobotHand.h"

namespace {
using GameDefines::ECafe;

constexpr char OFFER_PANEL[] = "Safe/For sale";

bool CanEnter(ECafe cafe) {
    // The seasonal café goes by its own opening state, not by the unlock check. VARI_REREDAR
    // counts as open without asking.
    if (cafe == ECafe::LAPLAND) return !LaplandCafeController::IsClosed(cafe);
    return cafe == ECafe::VARI_REREDAR || GameController::IsCafeUnlocked(cafe);
}

Ref<CafeOnMap> MarkerOf(ECafe cafe) {
    for (const Ref<CafeOnMap>& marker : ObjectRegistry::FindAll<CafeOnMap>()) {
        if (marker->_pCafe() == cafe) return marker;
    }
    return {};
}

bool IsOnNearSide(const SceneObject& marker) {
    // Positive while the camera is on the side that the marker's up vector points to.
    return glm::dot(marker.Up(), Camera::Main()->Object().Position() - marker.Position()) > 0;
}

bool CanPayForCafe(SceneObject& map) {
    return std::ranges::any_of(map.Find(OFFER_PANEL)->GetAllBelow<Button>(), &Button::IsInteractable);
}

bool IsRefusalShowing(SceneObject& map) {
    return map.Find(OFFER_PANEL)->IsActive() || map.Find("Safe/To be won")->IsActive() ||
           map.Find("Safe/Coming soon")->IsActive();
}
}  // namespace

RobotTraveller::RobotTraveller(RobotHand& hand, const RobotDiary& diary)
    : _hand(hand), _diary(diary), _turnStart(diary.Seconds()) {}

// ---- taking turns

void RobotTraveller::NoteStay() {
    const ECafe cafe = GameController::_pCurrentCafe();
    if (cafe == _cafeOfTurn) return;
    _cafeOfTurn = cafe;
    _turnStart = _diary.Seconds();
}

std::optional<ECafe> RobotTraveller::CafeThatIsDue() const {
    std::vector<ECafe> cafes;
    for (const ECafe cafe : GlobalDefines::CAFES) {
        if (CanEnter(cafe) && !_diary.IsFinished(cafe)) cafes.push_back(cafe);
    }
    if (cafes.empty()) return {};
    const auto open = std::ranges::find(cafes, _cafeOfTurn);
    // The café of the turn drops out of the list once it is finished or closed. Its time no longer
    // matters then, and the first one left is due at once.
    if (open == cafes.end()) return cafes.front();
    // Four cafés get 150 seconds each. The share is worked out anew on each call, so it grows as
    // cafés are finished.
    const double turnSeconds = ROUND_TRIP_SECONDS / static_cast<double>(cafes.size());
    // Alone in the list, the open café would wrap round to itself below.
    if (cafes.size() == 1 || _diary.Seconds() - _turnStart < turnSeconds) return {};
    return open + 1 == cafes.end() ? cafes.front() : *(open + 1);
}

// ---- the way

void RobotTraveller::SetOutFor(ECafe cafe) {
    // A press that fails leaves the destination as it was.
    if (_hand.Press(ScreenLayerMainHUD::_pInstance()->_pMapButton())) _destination = cafe;
}

void RobotTraveller::StepOnMap() {
    if (MapController::_pIsCovered()) return;
    if (const Ref<CafeOnMap> focused = MapController::_pFocusedCafe()) return DealWithPanelOf(focused->_pCafe());
    // TurnTo needs a marker to exist, so a destination without one gives way here.
    if (!_destination || !MarkerOf(*_destination)) _destination = ECafe::VARI_REREDAR;
    TurnTo(*_destination);
}

void RobotTraveller::TurnTo(ECafe cafe) {
    SceneObject& marker = MarkerOf(cafe)->Object();
    if (IsOnNearSide(marker)) {
        if (!_hand.TapInWorld(marker)) _hand.DragTowards(marker.Position());
        return;
    }
    // Round the far side, in whichever direction.
    const SceneObject& camera = Camera::Main()->Object();
    // The point lies beside the marker, shifted along the camera's right by the camera's distance:
    // from 10 units away, the shift is 10.
    _hand.DragTowards(marker.Position() + camera.Right() * glm::distance(camera.Position(), marker.Position()));
}

void RobotTraveller::DealWithPanelOf(ECafe cafe) {
    SceneObject& map = ScreenMap::_pInstance()->Object();
    // Without a destination, whichever café is in focus will do.
    if (_destination && cafe != _destination) {
        _hand.PressAny(map, {"Back"});
    } else if (_hand.PressAny(map, {"Enter"})) {
        _destination.reset();
    } else if (CanPayForCafe(map)) {
        _hand.PressAny(*map.Find(OFFER_PANEL), {"Gold", "Money"});
    } else if (IsRefusalShowing(map)) {
        // The sale panel gets this far only when none of its buttons can be pressed. With the new
        // destination, the next step finds the wrong café in focus and presses Back.
        _destination = ECafe::VARI_REREDAR;
    }
}
