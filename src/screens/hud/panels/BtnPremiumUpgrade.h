#pragma once

#include "platform/object/Component.h"

class Image;
class RichText;

/// The tab of interior design on the table's page. It shows the premium table that was won last.
class BtnPremiumUpgrade final : public Component {
public:
    void OnPressed();

    void OnCreate() override;
    void OnEnable() override;
    void OnDestroy() override;

private:
    void Refresh();

    Ref<RichText> _txtLevel;
    Ref<Image> _image;

    FIELDS(Component, _txtLevel, _image)
    HANDLERS(OnPressed)
};
