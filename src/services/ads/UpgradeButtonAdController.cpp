/*
 * Decides whether an upgrade button may offer an advert, from the time of the last one and the
 * count for that calendar day. Both values are loaded at creation and saved again with each advert
 * that is registered.
 */
#include "services/ads/UpgradeButtonAdController.h"

#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "online/InternetTime.h"
#include "persistence/SaveDataFacade.h"
#include "persistence/SaveManager.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(UpgradeButtonAdController)

void UpgradeButtonAdController::OnCreate() {
    WithInstance::OnCreate();
    _lastButtonAdTime = TovixEngine::SaveData::SaveDataFacade::GetDateTime(SK_LAST_BUTTON_AD_TIME, DateTime());
    _adsWatched = SaveManager::LoadField<int>(SK_BUTTON_ADS_WATCHED);
}

bool UpgradeButtonAdController::IsAdButtonAvailable() {
    const Ref<GameData> data = GameController::_pGameData();
    if (!data) return false;
    const DateTime now = TovixEngine::InternetTime::_pFallbackNow();
    // A new date empties the count in memory only. The stored pair keeps its old date, so a
    // restart before the next advert comes to the same result here.
    if (now.Date() != _lastButtonAdTime.Date()) _adsWatched = 0;
    return (now - _lastButtonAdTime).TotalSeconds() >= data->_pUpgradeAdTime() &&
           data->_pUpgradeAdsIn24Hrs() > _adsWatched;
}

void UpgradeButtonAdController::RegisterAdButton() {
    ++_adsWatched;
    _lastButtonAdTime = TovixEngine::InternetTime::_pFallbackNow();
    SaveManager::SaveField(SK_LAST_BUTTON_AD_TIME, _lastButtonAdTime);
    SaveManager::SaveField(SK_BUTTON_ADS_WATCHED, _adsWatched);
}
