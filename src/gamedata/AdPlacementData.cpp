/*
 * Fills the advert timing from the remote section "RewardedAdverts": it ties keys to fields and
 * accepted ranges, and ProcessSection of the base walks the entries and sets the offers too.
 */
#include "gamedata/AdPlacementData.h"

#include "gamedata/RemoteField.h"
#include "online/RemoteConfigFacade.h"
#include "platform/base/Log.h"
#include "platform/object/Registration.h"

using TovixEngine::BaaS::RemoteConfigFacade;

REGISTER(AdPlacementData)

void AdPlacementData::ProcessRemoteConfigData() {
    // Without the config the fields keep the values they have.
    if (!RemoteConfigFacade::_pIsConfigDataReady()) {
        Log::Error("[AdPlacementData] ProcessRemoteConfigData: Remote config data not ready");
        return;
    }
    const std::initializer_list<RemoteField> timing = {
        REMOTE_NUMBER("AD_DBFAA", _delayBeforeFirstAdAppears, SECONDS),
        REMOTE_NUMBER("AD_TBAA", _timeBetweenAdsAppearing, PERIOD),
        REMOTE_NUMBER("AD_AITOS", _advertIdleTimeOnScreen, PERIOD),
        REMOTE_NUMBER("AD_MNOSOS", _maxNumOnSideOfScreen, COUNT),
    };
    ProcessSection(RemoteConfigFacade::_pInstance()->GetConfigDataSection("RewardedAdverts"), timing);
}
