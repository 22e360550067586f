/*
 * Keeps the element deaf to presses whenever this part is not enabled, from its creation on, and
 * lets it hear again once the part is destroyed.
 */
#include "platform/ui/PressReceiver.h"

#include "platform/object/Registration.h"

REGISTER(PressReceiver)

void PressReceiver::OnCreate() {
    UiPart::OnCreate();
    Rectangle()._isDeafToPresses = true;
}

void PressReceiver::OnEnable() {
    UiPart::OnEnable();
    Rectangle()._isDeafToPresses = false;
}

void PressReceiver::OnDisable() {
    Rectangle()._isDeafToPresses = true;
    UiPart::OnDisable();
}

void PressReceiver::OnDestroy() {
    Rectangle()._isDeafToPresses = false;
    UiPart::OnDestroy();
}
