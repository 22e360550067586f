/*
 * Letting presses through wins: with both flags set, the answer is HEARD.
 */
#include "platform/ui/Graphic.h"

#include "platform/object/Registration.h"

REGISTER(Graphic)

UiPart::Presses Graphic::GetPresses() const {
    if (_letsPressesThrough) return Presses::HEARD;
    return _takesPresses ? Presses::TAKEN : Presses::IGNORED;
}
