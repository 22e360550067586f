#include "economy/buffs/BillboardAutoQueue.h"

#include <fmt/format.h>

#include "cafe/areas/AdGuy.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/object/Registration.h"
#include "screens/ScreenQueries.h"
#include "screens/overlays/adverts/ScreenOverlayAutoQueue.h"

REGISTER(BillboardAutoQueue)

void BillboardAutoQueue::SetState(EState state) {
    Billboard::SetState(state);
    if (const Ref<AdGuy> promoter = AdGuy::_pInstance()) promoter->SetAutoQueue(state == EState::ACTIVE);
}

std::string BillboardAutoQueue::FindBoost(GameDefines::ECafe cafe) {
    return fmt::format("{0}{1}", EnumText(cafe), GlobalDefines::AUTO_QUEUE_EVENT_ID);
}

std::optional<float> BillboardAutoQueue::FullSeconds() const {
    const Ref<GameData> data = GameController::_pGameData();
    return data ? std::optional(data->_pAutoQueueDuration()) : std::nullopt;
}

void BillboardAutoQueue::ShowOffer() const { TryShowOverlay<ScreenOverlayAutoQueue>(); }
