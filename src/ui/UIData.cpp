/*
 * Sets up the shared instance and makes the choices that need more than reading a field: icons by
 * type, the loading background by time and the logo by region. OnCreate settles which object is
 * the instance.
 */
#include "ui/UIData.h"

#include <algorithm>

#include "online/InternetTime.h"
#include "platform/base/Log.h"
#include "platform/io/Text.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/services/Device.h"

REGISTER(UIData)

void UIData::OnCreate() {
    // Must come first, as IsInstance is asked right after it.
    WithInstance::OnCreate();
    if (!IsInstance()) {
        Log::Warning("UIData - Already exists, deleting this duplicate: " + Name());
        SceneObject::Destroy(Object());
        // Leaves before KeepForever, so a duplicate is not kept.
        return;
    }
    ObjectRegistry::KeepForever(Object());
}

Sprite UIData::GetUpgradeIcon(GameDefines::EAreaUpgradeType upgradeType) {
    const std::vector<UpgradeIcon> icons = Get(&UIData::_upgradeIcons);
    // The first match wins if a type is listed twice.
    const auto found = std::ranges::find(icons, upgradeType, &UpgradeIcon::_upgradeType);
    return found == icons.end() ? Sprite() : found->_icon;
}

Sprite UIData::GetModIcon(GameDefines::EBuffModifierType modType) {
    const std::vector<ModIcon> icons = Get(&UIData::_modIcons);
    const auto found = std::ranges::find(icons, modType, &ModIcon::_modType);
    return found == icons.end() ? Sprite() : found->_icon;
}

Sprite UIData::GetLoadingBackgroundSprite() {
    static const DateTime END_OF_FESTIVITIES = DateTime::Of(2021, 1, 1);
    // The comparison is strict: at the exact end moment the default picture is already used.
    const bool isFestive = TovixEngine::InternetTime::_pFallbackNow() < END_OF_FESTIVITIES;
    return isFestive ? _pLoadingXmas() : _pLoadingDefault();
}

Sprite UIData::GetLogoSprite() {
    return Text::IsSameWord(Device::Current().region, "US") ? _pLogoDiner() : _pLogoCafe();
}
