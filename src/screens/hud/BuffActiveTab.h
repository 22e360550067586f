#pragma once

#include <string>

#include "platform/object/Component.h"

class RichText;
class UiRect;

/// A tab at the HUD's edge that stands for one buff. A press slides its description out for a while.
class BuffActiveTab final : public Component {
public:
    void SetDescText(const std::string& text);
    void SetIconText(const std::string& text);
    void BtnOnClick();

    void OnUpdate() override;

private:
    static constexpr float HIDDEN_POSITION = -250, SHOWN_POSITION = 0;
    static constexpr float DESCRIPTION_SECONDS = 4, SMOOTH_TIME = 0.2f;

    void MoveTowardsDestination(float seconds);

    Ref<RichText> _descText, _iconText;
    Ref<UiRect> _rectTransInfoBg;

    float _currPos = HIDDEN_POSITION, _destPos = HIDDEN_POSITION, _vel = 0;
    bool _showDescription = false;
    float _showDescriptionTimer = 0;

    FIELDS(Component, _descText, _iconText, _rectTransInfoBg)
    HANDLERS(BtnOnClick)
};
