/*
 * Switches a reward between two layouts by showing one holder and moving the same picture and
 * label into it.
 */
#include "economy/happiness/HappinessRewardCard.h"

#include "platform/object/Registration.h"
#include "platform/ui/UiRect.h"

REGISTER(HappinessRewardCard)

void HappinessRewardCard::MakeRoomForButton(bool hasButton) {
    _plain._holder->SetActive(!hasButton);
    _withButton._holder->SetActive(hasButton);
    const Arrangement& arrangement = hasButton ? _withButton : _plain;
    const auto place = [&](UiRect& part, Vec2 size) {
        // Local transforms are kept, so each part has the same offset within its new holder.
        part.Object().SetParent(&*arrangement._holder, SceneObject::Keep::LOCAL_TRANSFORM);
        part.SetSizeDelta(size);
    };
    place(*_picture, arrangement._pictureSize);
    place(*_label, arrangement._labelSize);
}
