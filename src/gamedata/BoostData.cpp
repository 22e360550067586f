/*
 * Ties the three timing keys of the boost tabs to their fields, and lets ProcessSection of the
 * base read them along with the offers.
 */
#include "gamedata/BoostData.h"

#include "gamedata/RemoteField.h"
#include "platform/object/Registration.h"

REGISTER(BoostData)

bool BoostData::ProcessRewardsAdsDataJson(const Json& section) {
    const std::initializer_list<RemoteField> timing = {
        REMOTE_NUMBER("AD_DBFAA", _delayBeforeFirstTabAppears, SECONDS),
        REMOTE_NUMBER("AD_TBAA", _timeBetweenTabsAppearing, PERIOD),
        REMOTE_NUMBER("AD_AITOS", _tabIdleTimeOnScreen, PERIOD),
    };
    return ProcessSection(section, timing);
}
