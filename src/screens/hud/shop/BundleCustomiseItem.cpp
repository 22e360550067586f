/*
 * Puts a picture and a name on one item, and changes neither unless both targets are there.
 */
#include "screens/hud/shop/BundleCustomiseItem.h"

#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"

REGISTER(BundleCustomiseItem)

void BundleCustomiseItem::Setup(std::string_view name, const Sprite& icon) {
    if (!_imgItem || !_txtItem) return;
    _imgItem->SetSprite(icon);
    _txtItem->SetText(name);
}
