#pragma once

#include "platform/base/Enum.h"
#include "platform/ui/UiPart.h"

/// Makes its rectangle as large as its content, a text or a layout group, asks for.
class ContentFitter final : public UiPart {
public:
    void Fit(int axis) const;

    Role GetRole() const override { return Role::FITTER; }
    void OnFieldsChanged() override { Rectangle().AskForLayout(); }

private:
    MEMBER_ENUM(Length, FREE, LEAST, PREFERRED)

    Length _width = Length::FREE, _height = Length::PREFERRED;

    FIELDS(UiPart, _width, _height)
};
