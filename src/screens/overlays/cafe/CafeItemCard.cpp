#include "screens/overlays/cafe/CafeItemCard.h"

#include <fmt/format.h>

#include "gamedata/CafeMenuItem.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "screens/overlays/OverlayParts.h"
#include "ui/localisation/LocalisationFacade.h"

REGISTER(CafeItemCard)

bool CafeItemCard::IsMenuItem() const {
    return _inventoryItem && (_inventoryItem->_pInventoryType() == GameDefines::EInventoryType::DRINK ||
                              _inventoryItem->_pInventoryType() == GameDefines::EInventoryType::FOOD);
}

void CafeItemCard::SetupCard(Ref<InventoryItemBase> item, bool discovered) {
    _inventoryItem = item;
    Elements::SetActive(_menuItemContent, discovered && IsMenuItem());
    Elements::SetActive(_tableItemContent, discovered && !IsMenuItem());
    Elements::SetActive(_gameObjectBuff, discovered && IsMenuItem());
    Elements::SetSprite(_imgIcon, item->_pIcon());
    Elements::SetActive(_gameObjectTitle, discovered);
    Elements::SetActive(_gameObjectIcon, discovered);
    Elements::SetActive(_questionMark, !discovered);
    if (discovered) {
        ShowFaceUp();
    } else {
        Elements::SetSprite(_imgCardBackground, _revealCardBg);
    }
    OverlayParts::SetIconHidden(_imgIcon, !discovered);
}

void CafeItemCard::ShowFaceUp() {
    if (IsMenuItem()) {
        SetupMenuItem(*_inventoryItem.As<CafeMenuItem>());
    } else {
        ShowFace(Face::STYLE);
    }
    Elements::SetText(_txtTitle, _inventoryItem->GetLocalisedMenuItemName());
    Elements::SetText(_txtDescription, _inventoryItem->GetLocalisedMenuItemDesc());
}

void CafeItemCard::ShowFace(Face face) {
    Elements::SetSprite(_imgCardBackground, _spriteCards.at(static_cast<std::size_t>(face)));
}

void CafeItemCard::SetupMenuItem(const CafeMenuItem& item) {
    ShowFace(item._pMenuType() == GameDefines::EMenuItemType::DRINK ? Face::DRINK : Face::FOOD);
    Elements::SetText(_txtBuff, BuffText(item));
    const auto kind = static_cast<std::size_t>(item._pBuffType());
    if (kind < _buffIcons.size()) Elements::SetSprite(_imgBuff, _buffIcons[kind]);
}

std::string CafeItemCard::BuffText(const CafeMenuItem& item) {
    const char* node = BuffNode(item);
    const DisplayLocale& locale = DisplayLocale::Current();
    return fmt::format("+{} {}", locale.Percent(locale.Number(item._pBuffAmount() * 100)),
                       node ? LocalisationFacade::Instance()->GetString(node) : "");
}

const char* CafeItemCard::BuffNode(const CafeMenuItem& item) {
    using enum GameDefines::EMenuItemBuffType;
    switch (item._pBuffType()) {
        case CAFE_INCOME:
            return LOCALISED_NODE_EARNINGS;
        case COOK_SPEED:
            return LOCALISED_NODE_COOK_SPD;
        case ORDER_SPEED:
            return LOCALISED_NODE_ORDER_SPD;
        case EATING_SPEED:
            return LOCALISED_NODE_EAT_SPD;
        case PAYMENT_SPEED:
            return LOCALISED_NODE_PAY_SPD;
        default:
            return nullptr;
    }
}
