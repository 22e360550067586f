#pragma once

#include "platform/object/Component.h"

class Image;
class RichText;

/// Gives a panel of the map the picture, name, motto and awning of the café that the camera has come to.
class MapCafeHeading final : public Component {
public:
    void OnEnable() override;

private:
    Ref<Image> _picture;
    Ref<RichText> _nameText, _mottoText;

    FIELDS(Component, _picture, _nameText, _mottoText)
};
