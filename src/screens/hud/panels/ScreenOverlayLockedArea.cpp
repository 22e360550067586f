/*
 * Shows a title, a description and one of three pictures for a locked area. SetArea picks the two
 * text keys and the picture by area type, and Describe puts them on the screen. Showing the screen
 * does not choose any content itself.
 */
#include "screens/hud/panels/ScreenOverlayLockedArea.h"

#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"

REGISTER(ScreenOverlayLockedArea)

void ScreenOverlayLockedArea::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    LockCamera();
}

void ScreenOverlayLockedArea::SetArea(GameDefines::EAreaType areaType) {
    switch (areaType) {
        case GameDefines::EAreaType::TAKE_AWAY:
            return Describe(LOCALISED_TAKE_OUT_TITLE, LOCALISED_TAKE_OUT_DESC, _takeoutImage);
        case GameDefines::EAreaType::DRIVE_THROUGH:
            return Describe(LOCALISED_DRIVE_THROUGH_TITLE, LOCALISED_DRIVE_THROUGH_DESC, _drivethruImage);
        case GameDefines::EAreaType::PARTY_ROOM:
            return Describe(LOCALISED_PARTY_TITLE, LOCALISED_PARTY_DESC, _partyImage);
        default:
            // Any other type leaves the texts and the picture of the last call in place.
            return;
    }
}

void ScreenOverlayLockedArea::Describe(std::string_view titleKey, std::string_view descKey,
                                       const Ref<SceneObject>& picture) {
    Elements::SetText(_titleText, Elements::Localised(titleKey));
    Elements::SetText(_descText, Elements::Localised(descKey));
    // Comparing each picture with the chosen one also switches off what an earlier area left on:
    // for PARTY_ROOM only _partyImage stays active.
    for (const Ref<SceneObject>& each : {_partyImage, _takeoutImage, _drivethruImage})
        Elements::SetActive(each, each == picture);
}
