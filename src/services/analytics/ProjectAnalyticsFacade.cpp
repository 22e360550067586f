/*
 * Turns what happens in the game into named events with their parameters, and passes them through
 * Send to the AnalyticsFacade. Gains and spends go through a table first: it picks the source or
 * the event name, and a reason or currency that it lacks ends in an error line instead of an
 * event. A spend is gathered in one shared SpendCurrencyEvent, from BeginSetup through the setters
 * to CheckSend, which hands it to OnSpendCurrency. The other reports are built and sent within a
 * single call.
 */
#include "services/analytics/ProjectAnalyticsFacade.h"

#include <fmt/format.h>

#include <map>

#include "economy/currency/CurrencyController.h"
#include "economy/goals/Goal.h"
#include "economy/goals/GoalsController.h"
#include "flow/GameController.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/services/Store.h"
#include "services/analytics/AnalyticsFacade.h"
#include "services/analytics/backends/AnalyticsSystem_Singular.h"
#include "services/lifecycle/SessionFacade.h"
#include "services/purchasing/PurchaseFacade.h"
#include "tutorial/FtueController.h"
#include "tutorial/FtueModuleBase.h"

REGISTER(ProjectAnalyticsFacade)

using GameDefines::EAddCurrencyReason;
using GameDefines::ECafe;
using GameDefines::EDeductCurrencyReason;
using TovixEngine::Analytics::EventData;

namespace {
using GainSource = ProjectAnalyticsFacade::EMoneyGainedFrom;

/// Gains without a source are not reported.
const std::map<EAddCurrencyReason, GainSource> ADD_CURRENCY_REASONS = {
    {EAddCurrencyReason::INITIAL, GainSource::NULL_},
    {EAddCurrencyReason::IN_GAME_EARNINGS, GainSource::TIP},
    {EAddCurrencyReason::OFFLINE_EARNINGS, GainSource::OFFLINE},
    {EAddCurrencyReason::IDLE_MONEY, GainSource::NULL_},
    {EAddCurrencyReason::WELCOME_BONUS, GainSource::WELCOME},
    {EAddCurrencyReason::MR_TOAST, GainSource::AD},
    {EAddCurrencyReason::FREE_MONEY, GainSource::AD},
    {EAddCurrencyReason::FREE_GOLD, GainSource::AD},
    {EAddCurrencyReason::IAP, GainSource::IAP},
    {EAddCurrencyReason::HAPPINESS, GainSource::HAPPINESS},
    {EAddCurrencyReason::REWARD, GainSource::REWARD},
    {EAddCurrencyReason::OFFERWALL, GainSource::AD}};

// Serves as the list of valid currencies as well as of event names: NULL_ is absent, so
// OnSpendCurrency and _pCanSend both turn it down. A new currency needs a row here before its
// spends can be sent.
const std::map<ProjectAnalyticsFacade::ECurrencyType, std::string> SPEND_CURRENCY_EVENTS = {
    {ProjectAnalyticsFacade::ECurrencyType::MONEY, "CashSpent"},
    {ProjectAnalyticsFacade::ECurrencyType::GOLD, "GoldSpent"}};

EventData::Entry SessionLengthParameter() {
    return {"sessionLength", TovixEngine::SessionFacade::_pCurrentSessionLength()};
}

// Outside any café there is no income to look up, so the parameter goes out as 0 rather than being
// left out. Writing 0.0 keeps it the double kind in that case too.
EventData::Entry IdleIncomeParameter() {
    const ECafe cafe = GameController::_pCurrentCafe();
    return {"idleIncome", cafe == ECafe::NULL_ ? 0.0 : CurrencyController::GetCafeIdleIncome(cafe)};
}
}  // namespace

// Uses CustomEvent and not the queue, so a report made before the facade has finished its start-up
// is lost and not sent later.
void ProjectAnalyticsFacade::Send(const std::string& eventId, const EventData& eventData) {
    if (const auto analytics = TovixEngine::Analytics::AnalyticsFacade::_pInstance())
        analytics->CustomEvent(eventId, &eventData);
}

// ---- adverts and rewards

void ProjectAnalyticsFacade::OnRewardAdRewarded(EAdPlacement adPlacement, EAdBoostType adBoostType, double coinsWon) {
    // The yes or no is derived from the boost type: DOUBLE gives "yes" and NULL_ gives "no". Both
    // parameters therefore always agree.
    Send("adWatched", {{"typeAd", EnumText(adPlacement)},
                       {"adBoost", adBoostType != EAdBoostType::NULL_ ? "yes" : "no"},
                       {"adBoostType", EnumText(adBoostType)},
                       {"coinsWon", coinsWon}});
}

void ProjectAnalyticsFacade::OnToastPressed(GameDefines::EBoostType adType) {
    Send("toastPressed", {{"adType", adType}, SessionLengthParameter(), IdleIncomeParameter()});
}

void ProjectAnalyticsFacade::OnToastClaimed(GameDefines::EBoostType adType, double rewardAmount) {
    // The amount is what tells a claim from a press.
    Send("toastPressed",
         {{"adType", adType}, {"amount", rewardAmount}, SessionLengthParameter(), IdleIncomeParameter()});
}

void ProjectAnalyticsFacade::OnTrophyRoadReadyToClaim() {
    Send("trophyRoadReadyToClaim", {SessionLengthParameter(), IdleIncomeParameter()});
}

// The press is counted while the argument is built, before Send looks for a facade. The stored
// total therefore grows even when the event itself is dropped.
void ProjectAnalyticsFacade::OnTrophyRoadPressed() { Send("trophyRoadPressed", {{"amount", CountTrophyRoadPress()}}); }

void ProjectAnalyticsFacade::OnTrophyRoadRewardClaimed(GameDefines::EHappinessReward reward, double moneyReward,
                                                       double coinsReward, GameDefines::EInventoryItem inventoryItem,
                                                       ECafe cafe, bool isVip) {
    // Some members go in as text and others as they are. Both reach the JSON as the member's name,
    // since EventValue::ToJson writes only that.
    Send("trophyRoadRewardClaimed", {{"reward", EnumText(reward)},
                                     {"money", moneyReward},
                                     {"coins", coinsReward},
                                     {"inventoryItem", inventoryItem},
                                     {"cafe", cafe},
                                     {"isVip", isVip},
                                     IdleIncomeParameter()});
}

// ---- progress

void ProjectAnalyticsFacade::OnGoalCompleted(const Goal* goal) { SendGoalEvent("goalReached", goal); }
void ProjectAnalyticsFacade::OnGoalClaimed(const Goal* goal) { SendGoalEvent("goalClaimed", goal); }

// Shared by the reached and the claimed event, which differ only in name. The index is asked of
// the GoalsController, so without one nothing is sent, and a null goal is passed over without an
// error line.
void ProjectAnalyticsFacade::SendGoalEvent(const std::string& eventId, const Goal* goal) {
    if (!goal || !GoalsController::_pExists()) return;
    Send(eventId, {{"type", goal->_type},
                   {"action", goal->GetDescriptionRaw()},
                   {"index", NumberText::Of(GoalsController::GetGoalIndex(*goal))},
                   SessionLengthParameter()});
}

void ProjectAnalyticsFacade::OnInventoryItemEquipped(GameDefines::EInventoryItem item, ESource source) {
    Send("inventoryItemEquipped", {{"item", EnumText(item)}, {"source", EnumText(source)}, SessionLengthParameter()});
}

void ProjectAnalyticsFacade::OnResearchedItemCollected(const InventoryItemBase* item) {
    if (!item) return Log::Error(fmt::format("{}OnResearchedItemCollected: Null item", LOG_TAG));
    Send("itemCollected", {{"ItemType", item->_pInventoryType()}, {"ItemName", item->_pName()}});
}

void ProjectAnalyticsFacade::OnFTUEModuleFinished(const FtueModuleBase* module) {
    if (!module) return Log::Error(fmt::format("{}OnFTUEModuleFinished: Null module", LOG_TAG));
    Send("FTUEParts", {{"FTUEPartName", EnumText(module->_pModuleType())},
                       {"FTUEPartNumber", FtueController::_pCompletedModulesCount()}});
}

// ---- gains

void ProjectAnalyticsFacade::OnProcessIAP(const std::string& productID, bool isRestore) {
    const auto purchases = TovixEngine::Purchasing::PurchaseFacade::_pInstance();
    const StoreProduct* product = purchases ? purchases->GetStoreProduct(productID) : nullptr;
    // An unknown product does not end the call: a new purchase is still reported below, with its
    // PurchaseID alone.
    if (!product) Log::Error(fmt::format("{}OnProcessIAP: No store product: {}", LOG_TAG, productID));
    // A restore brings in no new money, so it sends no InAppPurchase event. It still reaches the
    // attribution backend below, marked as a restore.
    if (!isRestore) {
        EventData purchase{{"PurchaseID", productID}};
        if (product) {
            // A price that cannot be read as a number is reported as 0, so the event keeps its
            // Value parameter.
            purchase.Update("Value", NumberText::ToDouble(product->price).value_or(0));
            purchase.Update("Currency", product->currencyCode);
        }
        Send("InAppPurchase", purchase);
    }
    if (product && _pSingularAnalytics()) _pSingularAnalytics()->SendInAppPurchaseEvent(product, isRestore, true, true);
}

void ProjectAnalyticsFacade::OnMoneyAdded(double amount, EAddCurrencyReason reason) {
    SendGainEvent("moneyGained", "OnMoneyAdded", amount, reason);
}

void ProjectAnalyticsFacade::OnGoldAdded(double amount, EAddCurrencyReason reason) {
    SendGainEvent("GoldGained", "OnGoldAdded", amount, reason);
}

// The caller's name serves only the error line. As an example, FREE_GOLD with an amount of 50
// comes from OnGoldAdded, maps to AD, and sends GoldGained with Placement AD and AmountGained 50.
void ProjectAnalyticsFacade::SendGainEvent(const std::string& eventId, std::string_view caller, double amount,
                                           EAddCurrencyReason reason) {
    if (!ADD_CURRENCY_REASONS.contains(reason))
        return Log::Error(fmt::format("{}{}: Unexpected reason: {}", LOG_TAG, caller, EnumText(reason)));
    const GainSource source = ADD_CURRENCY_REASONS.at(reason);
    // A known reason mapped to NULL_, such as IDLE_MONEY, ends here in silence. This differs from
    // a reason missing in the table, which is an error.
    if (source != GainSource::NULL_) Send(eventId, {{"Placement", EnumText(source)}, {"AmountGained", amount}});
}

// ---- spending

ProjectAnalyticsFacade::SpendCurrencyEvent& ProjectAnalyticsFacade::_pSpendCurrencyEvent() {
    // Callers in different places add to this same object, which is why BeginSetup has to guard it
    // with a flag.
    static PerRun<SpendCurrencyEvent> spend;
    return spend;
}

void ProjectAnalyticsFacade::OnSpendCurrency(const SpendCurrencyEvent* spend) {
    const auto refuse = [](const std::string& why) { Log::Error(fmt::format("{}OnSpendCurrency: {}", LOG_TAG, why)); };
    if (!spend) return refuse("Null event params");
    if (!SPEND_CURRENCY_EVENTS.contains(spend->_pCurrency()))
        return refuse("Invalid currency param: " + EnumText(spend->_pCurrency()));
    // Refuses the default of -1, which stands for an amount never set. An amount of 0 passes here,
    // though CheckSend holds it back earlier through _pCanSend.
    if (spend->_pAmount() < 0) return refuse("Invalid amount param");
    if (spend->_pReason() == EDeductCurrencyReason::NULL_) return refuse("Invalid reason param");

    EventData parameters{{"currency", EnumText(spend->_pCurrency())},
                         {"amount", spend->_pAmount()},
                         {"reason", EnumText(spend->_pReason())}};
    // Name, level and café are optional and are left out when unset, so no placeholder reaches the
    // backends. Level 0 is a real level and is sent; only numbers below 0 mean none.
    if (!spend->_pItemName().empty()) parameters.Update("name", spend->_pItemName());
    if (spend->_pUpgradeLevel() >= 0) parameters.Update("level", spend->_pUpgradeLevel());
    if (spend->_pCafe() != ECafe::NULL_) parameters.Update("cafe", EnumText(spend->_pCafe()));
    Send(SPEND_CURRENCY_EVENTS.at(spend->_pCurrency()), parameters);
}

bool ProjectAnalyticsFacade::SpendCurrencyEvent::BeginSetup(ECurrencyType currency, double amount,
                                                            EDeductCurrencyReason reason) {
    if (_isInProgress) {
        Log::Error(fmt::format("{}SpendCurrencyEvent.BeginSetup: Already in progress", LOG_TAG));
        return false;
    }
    _isInProgress = true;
    // Assigning a whole new Params puts name, level and café back to their defaults. Without that,
    // an item name from the previous spend would be sent with this one.
    _params = {.currency = currency, .amount = amount, .reason = reason};
    return true;
}

bool ProjectAnalyticsFacade::SpendCurrencyEvent::CheckSend() {
    // The exchange clears the flag before completeness is checked, so an incomplete spend also
    // frees the object for the next BeginSetup. A second CheckSend in a row finds the flag down
    // and sends nothing. The parameters stay readable afterwards.
    if (!std::exchange(_isInProgress, false) || !_pCanSend()) return false;
    OnSpendCurrency(this);
    return true;
}

bool ProjectAnalyticsFacade::SpendCurrencyEvent::_pCanSend() const {
    // An event never set up fails all three tests, since its defaults are NULL_, -1 and NULL_.
    return SPEND_CURRENCY_EVENTS.contains(_pCurrency()) && _pAmount() > 0 && _pReason() != EDeductCurrencyReason::NULL_;
}

// Leaves the in-progress flag alone: after a reset during collecting, BeginSetup still refuses
// until CheckSend has come, and that call then sends nothing unless the values were set again.
void ProjectAnalyticsFacade::SpendCurrencyEvent::ResetParams() { _params = {}; }

std::string ProjectAnalyticsFacade::SpendCurrencyEvent::ToString() const {
    // Unset parts show as they are: no name gives empty round brackets, no level gives [-1].
    return fmt::format("{0} {1} for {2} ({3}) [{4}] @ {5}", NumberText::Of(_pAmount()), EnumText(_pCurrency()),
                       EnumText(_pReason()), _pItemName(), _pUpgradeLevel(), EnumText(_pCafe()));
}
