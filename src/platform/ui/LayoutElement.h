#pragma once

#include "platform/ui/UiPart.h"

/// What its element asks of the layout round it, in place of what its content would like.
class LayoutElement final : public UiPart {
public:
    bool IsIgnored() const { return _isIgnored; }

    Role GetRole() const override { return Role::ELEMENT; }
    void Measure(int axis, LayoutWish& wish) const override;
    void OnFieldsChanged() override { Rectangle().AskForLayout(); }

private:
    /// Width and height; a number below 0 leaves it to the content.
    Vec2 _minSize{-1}, _preferredSize{-1}, _flexibleSize{-1};
    /// Layout groups pass it over.
    bool _isIgnored = false;

    FIELDS(UiPart, _minSize, _preferredSize, _flexibleSize, _isIgnored)
};
