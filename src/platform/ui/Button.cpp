/*
 * Raises the click event once the base class has had the click.
 */
#include "platform/ui/Button.h"

#include "platform/object/Registration.h"

REGISTER(Button)

void Button::OnPointerClick(const PointerEvent& event) {
    Control::OnPointerClick(event);
    if (IsResponsive()) Click();
}
