/*
 * Makes the base sign offer the auto queue, with its own event id, full length and popup. The base
 * class still decides when the state changes, and SetState passes each change on to the promoter,
 * who is told whether the sign is now ACTIVE.
 */
#include "economy/buffs/BillboardAutoQueue.h"

#include "cafe/areas/AdGuy.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/object/Registration.h"
#include "screens/ScreenQueries.h"
#include "screens/overlays/adverts/ScreenOverlayAutoQueue.h"

REGISTER(BillboardAutoQueue)

void BillboardAutoQueue::SetState(EState state) {
    Billboard::SetState(state);
    if (const Ref<AdGuy> promoter = AdGuy::_pInstance()) promoter->SetAutoQueue(state == EState::ACTIVE);
}

std::string BillboardAutoQueue::FindBoost(GameDefines::ECafe cafe) { return ScreenOverlayAutoQueue::GetEventId(cafe); }

std::optional<float> BillboardAutoQueue::FullSeconds() const {
    const Ref<GameData> data = GameController::_pGameData();
    return data ? std::optional(data->_pAutoQueueDuration()) : std::nullopt;
}

void BillboardAutoQueue::ShowOffer() const { TryShowOverlay<ScreenOverlayAutoQueue>(); }
