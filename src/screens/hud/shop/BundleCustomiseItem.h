#pragma once

#include <string_view>

#include "platform/object/Component.h"
#include "platform/ui/Sprite.h"

class Image;
class RichText;

/// One thing in a bundle: its picture and its name.
class BundleCustomiseItem final : public Component {
public:
    void Setup(std::string_view name, const Sprite& icon);

private:
    Ref<Image> _imgItem;
    Ref<RichText> _txtItem;

    FIELDS(Component, _imgItem, _txtItem)
};
