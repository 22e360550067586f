/*
 * Ties a component to its object's rectangle, found or added at first use, and enters it there
 * while it is enabled.
 */
#include "platform/ui/UiPart.h"

#include "platform/object/Registration.h"

REGISTER(UiPart)

UiRect& UiPart::Rectangle() const {
    if (!_rectangle) _rectangle = &UiRect::Of(Object());
    return *_rectangle;
}

void UiPart::OnEnable() {
    Component::OnEnable();
    Rectangle().Join(*this);
}

void UiPart::OnDisable() {
    Rectangle().Leave(*this);
    Component::OnDisable();
}
