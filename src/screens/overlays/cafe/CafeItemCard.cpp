#include "screens/overlays/cafe/CafeItemCard.h"

#include <fmt/format.h>

#include "gamedata/CafeMenuItem.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/overlays/OverlayParts.h"
#include "ui/localisation/LocalisationFacade.h"

REGISTER(CafeItemCard)

bool CafeItemCard::IsMenuItem() const {
    return _inventoryItem && (_inventoryItem->_pInventoryType() == GameDefines::EInventoryType::DRINK ||
                              _inventoryItem->_pInventoryType() == GameDefines::EInventoryType::FOOD);
}

void CafeItemCard::SetupCard(Ref<InventoryItemBase> item, bool discovered) {
    _inventoryItem = item;
    OverlayParts::SetActive(_menuItemContent, discovered && IsMenuItem());
    OverlayParts::SetActive(_tableItemContent, discovered && !IsMenuItem());
    OverlayParts::SetActive(_gameObjectBuff, discovered && IsMenuItem());
    OverlayParts::SetSprite(_imgIcon, item->_pIcon());
    OverlayParts::SetActive(_gameObjectTitle, discovered);
    OverlayParts::SetActive(_gameObjectIcon, discovered);
    OverlayParts::SetActive(_questionMark, !discovered);
    if (discovered) {
        ShowFaceUp();
    } else {
        OverlayParts::SetSprite(_imgCardBackground, _revealCardBg);
    }
    OverlayParts::SetIconHidden(_imgIcon, !discovered);
}

void CafeItemCard::ShowFaceUp() {
    if (IsMenuItem()) {
        SetupMenuItem(*_inventoryItem.As<CafeMenuItem>());
    } else {
        ShowFace(Face::STYLE);
    }
    OverlayParts::SetText(_txtTitle, _inventoryItem->GetLocalisedMenuItemName());
    OverlayParts::SetText(_txtDescription, _inventoryItem->GetLocalisedMenuItemDesc());
}

void CafeItemCard::ShowFace(Face face) {
    OverlayParts::SetSprite(_imgCardBackground, _spriteCards.at(static_cast<std::size_t>(face)));
}

void CafeItemCard::SetupMenuItem(const CafeMenuItem& item) {
    ShowFace(item._pMenuType() == GameDefines::EMenuItemType::DRINK ? Face::DRINK : Face::FOOD);
    OverlayParts::SetText(_txtBuff, BuffText(item));
}

std::string CafeItemCard::BuffText(const CafeMenuItem& item) {
    const char* node = BuffNode(item);
    return fmt::format("+{}% {}", DisplayLocale::Current().Number(item._pBuffAmount() * 100),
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
