/*
 * Walks the "Key" and "Value" pairs of a remote section and sets the field that belongs to each
 * key, from the caller's timing list or from the offers here. The show flags and the speed boost's
 * cost have no key in this list.
 */
#include "gamedata/BoostOffers.h"

#include <string>

#include "online/RemoteConfigSetters.h"
#include "platform/object/Registration.h"

REGISTER(BoostOffers)

bool BoostOffers::ProcessSection(const Json& section, std::initializer_list<RemoteField> timing) {
    const std::initializer_list<RemoteField> offers = {
        REMOTE_NUMBER("BDFM_FMSGC", _freeMoneySkipGoldCost, AMOUNT),
        REMOTE_NUMBER("BDFM_FMIS", _freeMoneyIdleSecs, SECONDS),
        REMOTE_NUMBER("BDFG_FGA", _freeGoldAmount, AMOUNT),
        REMOTE_NUMBER("BDFF_FFSGC", _feedingFrenzySkipGoldCost, AMOUNT),
    };
    return TovixEngine::BaaS::RemoteConfigSetters::ProcessArrayHelper(
        section, "Key", "Value", [&](const std::string& id, const Json& value) {
            // The offers are tried when the timing list answers false.
            return RemoteField::SetById(timing, id, value) || RemoteField::SetById(offers, id, value);
        });
}
