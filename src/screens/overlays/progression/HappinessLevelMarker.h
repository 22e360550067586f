#pragma once

#include <string_view>

#include "platform/base/Colour.h"
#include "platform/object/Component.h"

class Image;
class RichText;

/// A stage's disc on the happiness road: its number, the happiness that it needs, and whether it has been reached.
class HappinessLevelMarker final : public Component {
public:
    void UpdateVisuals();
    void UpdateVisuals(int stageNumber);

    void OnEnable() override;

private:
    /// The last stage repeats.
    static constexpr std::string_view LEVEL_INFINITE = "∞";

    /// From 1.
    int _stageNumber = 0;
    Ref<Image> _imgBg;
    Ref<RichText> _txtLevelNumber, _txtLevelAmount;
    Colour _colourReached, _colourNotReached;

    FIELDS(Component, _stageNumber, _imgBg, _txtLevelNumber, _txtLevelAmount, _colourReached, _colourNotReached)
};
