/*
 * Holds what tappable bubbles share: drawing order by depth, the checks before a tap and the
 * effects after it. A derived handler first asks IsTapRefused and calls AcceptTap just when that
 * is false; once a bubble stops taking taps, it calls ShieldPlace.
 */
#include "cafe/bubbles/WorldBubble.h"

#include <cmath>
#include <memory>

#include "cafe/CafeSound.h"
#include "cafe/bubbles/Popup.h"
#include "flow/camera/CameraController.h"
#include "platform/input/Pointers.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiRect.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "tutorial/FtueController.h"
#include "tutorial/modules/FtueModuleHappiness2.h"
#include "ui/haptics/HapticManager.h"

REGISTER(WorldBubble)

Vec3 WorldBubble::_pTapPosition() const { return _panel->Position() + TAP_POSITION_OFFSET; }

// Negating z gives points in front the larger order: z = 2.4 becomes -2 and z = -3 becomes 3.
// Rounding to whole units lets bubbles of nearly the same depth share an order, and then the
// offset decides.
int WorldBubble::SortOrderAt(Vec3 worldPosition) { return SaturatingCast<int>(std::nearbyint(-worldPosition.z)); }

void WorldBubble::SetSortOrder(int offset) { _canvas->SetSortingOrder(SortOrderAt(_worldPosition) + offset); }

bool WorldBubble::IsTapRefused(Ref<Tile> table) const {
    if (FtueController::_pBlockAllPopupTabs()) return true;
    const bool isLessonsPopup = FtueController::_pFtuePopup().Get() == this;
    if (FtueController::IsSet(&FtueModuleBase::_pBlockPopupTapsExceptFtue) && !isLessonsPopup) return true;
    // Null when another lesson or none is active, and then the table plays no part in the answer.
    const auto moodLesson = std::dynamic_pointer_cast<FtueModuleHappiness2>(FtueController::_pActiveModule());
    if (moodLesson && table && table != moodLesson->_pUnhappyTile()) return true;
    return Pointers::HasMoved();
}

void WorldBubble::AcceptTap(std::string_view sound) {
    _OnButtonPressed();
    PlayCafeSound(sound);
    HapticManager::DoHaptic(eHapticType::SELECTION);
    CameraController::OnUIButtonPressed();
}

void WorldBubble::ShieldPlace() const {
    if (const Ref<ScreenCafeRoot> root = ScreenCafeRoot::_pInstance()) root->ShieldPlaceOf(_button->Rectangle());
}
