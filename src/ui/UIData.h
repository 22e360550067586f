/*
 * Holds the sprites and colours shared by the interface and serves them through static getters, so
 * callers need no instance at hand. The getters read through the private Get, which falls back to
 * a substitute value while no instance exists. Icons by type are kept as lists of pairs and
 * searched, and a few getters choose between two stored pictures.
 */
#pragma once

#include <vector>

#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "platform/base/Colour.h"
#include "platform/object/Component.h"
#include "platform/ui/Sprite.h"

/// The pictures and colours that all screens draw with. The first one stays for the whole run; without one, pictures
/// are empty and colours see-through.
class UIData final : public WithInstance<UIData> {
public:
    struct UpgradeIcon {
        // An entry whose type is left at NULL_ is found only by asking for NULL_.
        GameDefines::EAreaUpgradeType _upgradeType = GameDefines::EAreaUpgradeType::NULL_;
        Sprite _icon;
        RECORD(_upgradeType, _icon)
    };
    struct ModIcon {
        GameDefines::EBuffModifierType _modType = GameDefines::EBuffModifierType::NULL_;
        Sprite _icon;
        RECORD(_modType, _icon)
    };

    // Of the letters behind an amount: "4.82M".
    static Colour _pMoneyPrefix() { return Get(&UIData::_moneyPrefix, Colour{0, 0, 0, 0}); }
    // The fallback is spelled out because a default Colour is not see-through: AmountText uses it
    // for white. Without an instance, the "M" of "4.82M" is therefore invisible.
    static Colour _pGoldPrefix() { return Get(&UIData::_goldPrefix, Colour{0, 0, 0, 0}); }
    static Colour _pIdlePrefix() { return Get(&UIData::_idlePrefix, Colour{0, 0, 0, 0}); }
    static Colour _pAreaSpeedPrefix() { return Get(&UIData::_areaSpeedPrefix, Colour{0, 0, 0, 0}); }

    static Colour _pBtnBlue() { return Get(&UIData::_btnBlue, Colour{0, 0, 0, 0}); }
    static Colour _pBtnGreen() { return Get(&UIData::_btnGreen, Colour{0, 0, 0, 0}); }

    static Sprite _pSprRemove() { return Get(&UIData::_sprRemove); }
    // This and the next give one fixed logo each; GetLogoSprite chooses between them by region.
    static Sprite _pLogoCafe() { return Get(&UIData::_logoCafe); }
    static Sprite _pLogoDiner() { return Get(&UIData::_logoDiner); }
    // Likewise fixed pictures, between which GetLoadingBackgroundSprite chooses by time.
    static Sprite _pLoadingDefault() { return Get(&UIData::_loadingDefault); }
    static Sprite _pLoadingXmas() { return Get(&UIData::_loadingXmas); }

    /// On a button that can be used, or one that cannot.
    static Sprite GetMoneySprite(bool active) {
        return active ? Get(&UIData::_sprMoneyActive) : Get(&UIData::_sprMoneyInactive);
    }
    static Sprite GetCoinSprite(bool active) {
        return active ? Get(&UIData::_sprCoinActive) : Get(&UIData::_sprCoinInactive);
    }
    static Sprite GetButtonSpritePurchase() { return Get(&UIData::_sprButtonPurchase); }
    static Sprite GetButtonSpriteUpgrade() { return Get(&UIData::_sprButtonUpgrade); }
    static Sprite GetButtonSpriteAd() { return Get(&UIData::_sprButtonAd); }
    static Sprite GetButtonSpriteInactive() { return Get(&UIData::_sprButtonInactive); }
    static Sprite GetButtonSpriteInactiveSolid() { return Get(&UIData::_sprButtonInactiveSolid); }

    // Both lookups give an empty sprite for a type that has no entry.
    static Sprite GetUpgradeIcon(GameDefines::EAreaUpgradeType upgradeType);
    static Sprite GetModIcon(GameDefines::EBuffModifierType modType);
    /// The festive one until a certain new year has come.
    static Sprite GetLoadingBackgroundSprite();
    /// In the United States the café is a diner.
    static Sprite GetLogoSprite();

    void OnCreate() override;

private:
    template <class Value>
    static Value Get(Value UIData::*field, const Value& otherwise = {}) {
        // Takes a pointer to the member and returns a copy, so the result stays usable after the
        // instance is gone. For the icon lists this copies the whole vector on each lookup.
        return _pExists() ? (*_pInstance()).*field : otherwise;
    }

    // A sprite that was never filled in is empty, just as the getters answer without an instance.
    Sprite _sprMoneyActive, _sprMoneyInactive, _sprCoinActive, _sprCoinInactive, _sprRemove;
    Sprite _sprButtonPurchase, _sprButtonUpgrade, _sprButtonAd, _sprButtonInactive, _sprButtonInactiveSolid;
    Colour _moneyPrefix, _goldPrefix, _idlePrefix, _areaSpeedPrefix, _btnBlue, _btnGreen;
    Sprite _logoCafe, _logoDiner, _loadingDefault, _loadingXmas;
    // One entry per type is enough, because the search stops at the first.
    std::vector<UpgradeIcon> _upgradeIcons;
    std::vector<ModIcon> _modIcons;

    // Names each data member declared above; a new one belongs in this list too.
    FIELDS(Component, _sprMoneyActive, _sprMoneyInactive, _sprCoinActive, _sprCoinInactive, _sprRemove,
           _sprButtonPurchase, _sprButtonUpgrade, _sprButtonAd, _sprButtonInactive, _sprButtonInactiveSolid,
           _moneyPrefix, _goldPrefix, _idlePrefix, _areaSpeedPrefix, _btnBlue, _btnGreen, _logoCafe, _logoDiner,
           _loadingDefault, _loadingXmas, _upgradeIcons, _modIcons)
};
