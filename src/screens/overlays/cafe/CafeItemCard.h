#pragma once

#include <string>
#include <vector>

#include "platform/object/Component.h"
#include "platform/ui/Sprite.h"

class CafeMenuItem;
class Image;
class InventoryItemBase;
class RichText;

/// The card of a dish, a drink or a style. Face down it shows no more than the item's shape.
class CafeItemCard final : public Component {
public:
    void SetupCard(Ref<InventoryItemBase> item, bool discovered);
    /// The face, and the line that tells what owning it improves.
    void SetupMenuItem(const CafeMenuItem& item);
    bool IsMenuItem() const;
    /// What owning the dish improves: "+25% cooking speed".
    static std::string BuffText(const CafeMenuItem& item);

private:
    /// In the order of _spriteCards.
    enum class Face { DRINK, FOOD, STYLE };

    static constexpr char LOCALISED_NODE_EARNINGS[] = "MENU_ITEM_BUFF_DESC_EARNINGS";
    static constexpr char LOCALISED_NODE_COOK_SPD[] = "UI_AREA_PANEL_KITCHEN_COOK_SPD";
    static constexpr char LOCALISED_NODE_EAT_SPD[] = "UI_AREA_PANEL_TABLES_EATING_SPD";
    static constexpr char LOCALISED_NODE_ORDER_SPD[] = "UI_AREA_PANEL_TABLES_ORDER_SPD";
    static constexpr char LOCALISED_NODE_PAY_SPD[] = "UI_AREA_PANELS_PAYMENT_SPD";

    void ShowFaceUp();
    void ShowFace(Face face);
    static const char* BuffNode(const CafeMenuItem& item);

    Ref<Image> _imgCardBackground;
    std::vector<Sprite> _spriteCards;
    Sprite _revealCardBg;
    Ref<Image> _imgIcon;
    Ref<RichText> _txtTitle, _txtDescription, _txtBuff;
    /// Before the line that tells what gets better, where the card has room for it.
    Ref<Image> _imgBuff;
    /// In the order of EMenuItemBuffType.
    std::vector<Sprite> _buffIcons;
    Ref<SceneObject> _gameObjectTitle, _gameObjectIcon, _gameObjectBuff;
    Ref<SceneObject> _menuItemContent, _tableItemContent;
    /// Stands in place of the title while the card is face down.
    Ref<SceneObject> _questionMark;
    Ref<InventoryItemBase> _inventoryItem;

    FIELDS(Component, _imgCardBackground, _spriteCards, _revealCardBg, _imgIcon, _txtTitle, _txtDescription, _txtBuff,
           _imgBuff, _buffIcons, _gameObjectTitle, _gameObjectIcon, _gameObjectBuff, _menuItemContent,
           _tableItemContent, _questionMark)
};
