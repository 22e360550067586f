/*
 * Keeps one money balance per café and one gold balance for all, from loading through earning and
 * spending to saving. Initialise must finish before Save writes anything. Rewards that fly across
 * the screen wait as shares and reach a balance only on landing, but a save already counts them.
 * Spending lowers a balance and opens the shared spend event, which the purchase callbacks then
 * fill with details until it is sent. The idle income of a café is estimated from its tables and
 * staff times and is saved apart from the balances.
 */
#include "economy/currency/CurrencyController.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <string_view>

#include "cafe/CafeController.h"
#include "cafe/CafeSound.h"
#include "cafe/areas/AdGuy.h"
#include "cafe/areas/Management.h"
#include "cafe/areas/MoneyCollectionPointController.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/tables/Tile.h"
#include "economy/buffs/BuffModifierController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/InventoryItemBase.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

REGISTER(CurrencyController)

namespace {

constexpr std::string_view CURRENCY_LOG_PREFIX = "[CurrencyController] ";
// The largest finite double. Sums are held to it because LoadAmount refuses an infinite balance.
constexpr double MOST_MONEY = std::numeric_limits<double>::max();
constexpr int NUM_FLYING_NOTES = 10;
constexpr int MAX_FLYING_COINS = 10;
constexpr float FLYING_NOTE_SCALE = 1;
constexpr double SECONDS_PER_MINUTE = 60;

double StartMoney() {
    const Ref<GameData> data = GameController::_pGameData();
    return data ? data->_pStartMoney() : 0;
}

double StartGold() {
    const Ref<GameData> data = GameController::_pGameData();
    return data ? data->_pStartGold() : 0;
}

/// None when it is missing, or is no amount.
std::optional<double> LoadAmount(const std::string& key) {
    if (!SaveManager::HasKey(key)) return std::nullopt;
    // Balances are stored as text. NaN, infinity and negative numbers are turned away like
    // unreadable text, so the caller falls back to its own default.
    const std::optional<double> amount = NumberText::ToDouble(SaveManager::LoadField<std::string>(key));
    if (amount && std::isfinite(*amount) && *amount >= 0) return amount;
    Log::Warning(fmt::format("{}The saved value {} is no amount", CURRENCY_LOG_PREFIX, key));
    return std::nullopt;
}

// BalancesOnceLanded adds without a limit, so the sum may overflow to infinity. The cap turns that
// into a number that can be loaded again.
void SaveAmount(const std::string& key, double amount) {
    SaveManager::SaveField(key, NumberText::RoundTrip(std::min(amount, MOST_MONEY)));
}

std::string MoneyKey(GameDefines::ECafe cafe) { return EnumText(cafe) + GlobalDefines::SK_MONEY; }
std::string IdleIncomeKey(GameDefines::ECafe cafe) { return EnumText(cafe) + GlobalDefines::SK_CAFE_IDLE_INCOME; }

/// Bills come in all the time, and can wait for the next regular save. What the player has claimed cannot.
void RequestSaveIfClaimed(GameDefines::EAddCurrencyReason reason) {
    using enum GameDefines::EAddCurrencyReason;
    // INITIAL is also the reason LoadGold gives while the balances are still being read.
    if (reason != INITIAL && reason != IN_GAME_EARNINGS) OnApplicationPauseManager::RequestSave();
}

// Both sides are rounded the same way, so a balance that rounds to the same figure as the price is
// enough. Pay then stops at 0 instead of going below.
bool IsEnough(double balance, double price) {
    return GlobalDefines::RoundAsShown(price) <= GlobalDefines::RoundAsShown(balance);
}

/// An amount that is just enough can be a little less than the price.
double Pay(double balance, double price) { return std::max(balance - price, 0.0); }

/// None without a purchased table.
std::optional<double> SumOfBills(const CafeController& cafe) {
    // Stays empty until the first bought table, which lets SetCafeIdleIncome tell a café without
    // tables from one whose bills add up to 0.
    std::optional<double> sum;
    for (const Ref<Tile>& tile : cafe._pTiles()) {
        if (tile && tile->IsBought()) sum = sum.value_or(0) + tile->_pIncome();
    }
    return sum;
}

}  // namespace

void CurrencyController::OnCreate() {
    WithInstance::OnCreate();
    OnApplicationPauseManager::RegisterOnPauseCallBack<&CurrencyController::Save>(*this);
    OnApplicationPauseManager::RegisterOnSaveCallBack<&CurrencyController::Save>(*this);
    SaveManager::_OnDeleteSave->Add<&CurrencyController::OnDeleteSave>(*this);
}

void CurrencyController::OnDestroy() {
    Save();  // the next scene's controller reads the balances from the saved game
    OnApplicationPauseManager::UnRegisterOnPauseCallBack<&CurrencyController::Save>(*this);
    OnApplicationPauseManager::UnRegisterOnSaveCallBack<&CurrencyController::Save>(*this);
    WithInstance::OnDestroy();
}

// ---- loading and saving

void CurrencyController::Initialise() {
    // The order matters: LoadMoney clears the map, and LoadSingleBalance then writes over what it
    // read. _isLoaded comes last, because until then Save would write balances that are only
    // partly loaded.
    _cafe = GameController::_pCurrentCafe();
    // Effects that are still flying find no share under their id when they land, and so add
    // nothing to the freshly loaded balances.
    _sharesInFlight.clear();
    LoadMoney();
    LoadSingleBalance();
    LoadGold();
    LoadIdleIncome();
    _isLoaded = true;
}

void CurrencyController::LoadMoney() {
    _cafeMoney.clear();
    for (const ECafe cafe : GlobalDefines::CAFES) {
        const std::string key = MoneyKey(cafe);
        // A café without a saved value stays out of the map. GetCafeMoney reports 0 for it, until
        // MoneyOf first gives it the start money. A value that is there but unreadable becomes the
        // start money at once.
        if (SaveManager::HasKey(key)) _cafeMoney[cafe] = LoadAmount(key).value_or(StartMoney());
    }
}

/// Old saved games hold one balance for all cafés.
void CurrencyController::LoadSingleBalance() {
    if (!SaveManager::HasKey(GlobalDefines::SK_MONEY)) return;
    if (const std::optional<double> money = LoadAmount(GlobalDefines::SK_MONEY)) {
        for (const ECafe cafe : GlobalDefines::CAFES) {
            // Each café that passes gets the whole old balance, not a part of it: 500 with two
            // such cafés becomes 500 in both. VARI_REREDAR gets it without being asked whether it
            // is unlocked.
            if (cafe != ECafe::VARI_REREDAR && !GameController::IsCafeUnlocked(cafe)) continue;
            _cafeMoney[cafe] = *money;
            SaveAmount(MoneyKey(cafe), *money);  // so that the file is never without both forms
        }
    }
    // Goes even when the amount was unreadable, so the conversion runs once and cannot overwrite
    // newer balances at a later load.
    SaveManager::DeleteKey(GlobalDefines::SK_MONEY);
}

void CurrencyController::LoadGold() {
    _gold = 0;
    // Going through AddGold from 0 also tells the listeners and the analytics of the loaded
    // balance. With a balance of 0 AddGold returns early and neither hears of it.
    AddGold(LoadAmount(GlobalDefines::SK_GOLD).value_or(StartGold()), EAddCurrencyReason::INITIAL, true);
}

void CurrencyController::LoadIdleIncome() {
    // As a negative number it fails the check below, so a value that yields this default is logged
    // and not taken as an income of 0.
    constexpr double UNREADABLE = -1;
    _cafeIdleIncome->clear();
    for (const ECafe cafe : GlobalDefines::CAFES) {
        const std::string key = IdleIncomeKey(cafe);
        if (!SaveManager::HasKey(key)) continue;
        const double income = TovixEngine::SaveData::SaveDataFacade::GetDouble(key, UNREADABLE);
        if (std::isfinite(income) && income >= 0) {
            (*_cafeIdleIncome)[cafe] = income;
        } else {
            Log::Error(fmt::format("{}The saved value {} is no income", CURRENCY_LOG_PREFIX, key));
        }
    }
}

void CurrencyController::Save() {
    // Before loading is done the members do not hold the player's balances, and after a deletion
    // writing them would bring the old game back.
    if (!_isLoaded || _wasSaveDeleted) return;
    const Balances balances = BalancesOnceLanded();
    for (const ECafe cafe : GlobalDefines::CAFES) {
        if (balances.money.contains(cafe)) SaveAmount(MoneyKey(cafe), balances.money.at(cafe));
    }
    SaveAmount(GlobalDefines::SK_GOLD, balances.gold);
}

// ---- balances

CurrencyController::Balances CurrencyController::BalancesOnceLanded() const {
    // Works on copies, so the balances on screen still wait for the landing. With 100 in the café
    // and three notes of 5 in flight, 115 is saved while _cafeMoney stays at 100.
    Balances balances{_gold, _cafeMoney};
    for (const auto& [id, share] : _sharesInFlight) {
        if (share.currency == ECurrencyType::GOLD) {
            balances.gold += share.amount;
        } else {
            // A café without a balance starts from the start money, just as MoneyOf will do when
            // the share lands, so the saved sum and the later one agree.
            balances.money.try_emplace(share.cafe, StartMoney()).first->second += share.amount;
        }
    }
    return balances;
}

// Not a pure read: the first access to a café without a balance gives it the start money and
// stores it.
double& CurrencyController::MoneyOf(ECafe cafe) {
    const auto found = _cafeMoney.find(cafe);
    return found != _cafeMoney.end() ? found->second : (_cafeMoney[cafe] = StartMoney());
}

double CurrencyController::_pMoney() { return MoneyOf(_cafe); }

// Raises no event; whoever sets the balance raises _OnMoneyValueChanged afterwards.
void CurrencyController::_pMoney(double value) { MoneyOf(_cafe) = value; }

double CurrencyController::GetCafeMoney(ECafe cafe) const {
    const auto found = _cafeMoney.find(cafe);
    return found != _cafeMoney.end() ? found->second : 0;
}

// Cafés without a balance count as 0 here, not as the start money, which matches what
// DeductMoneyFromTotal can take.
double CurrencyController::GetTotalMoney() const {
    double total = 0;
    for (const ECafe cafe : GlobalDefines::CAFES) total += GetCafeMoney(cafe);
    return std::min(total, MOST_MONEY);
}

bool CurrencyController::CanAffordUnlockAnyCafe() {
    const Ref<GameController> game = GameController::_pInstance();
    return game && std::ranges::any_of(game->_pAllCafeData(), [this](const Ref<CafeData>& data) {
               // The cost is measured against the current café's balance, not the total. Cafés
               // that cost nothing or are unlocked already do not count.
               return data && data->_pCost() > 0 && HasMoney(data->_pCost()) &&
                      std::ranges::count(GameController::_pUnlockedCafes(), data->_pCafe()) == 0;
           });
}

// ---- prices

bool CurrencyController::HasMoney(double price) { return IsEnough(_pMoney(), price); }

bool CurrencyController::HasTotalMoney(double price) const { return IsEnough(GetTotalMoney(), price); }

bool CurrencyController::HasGold(double price) const { return IsEnough(_gold, price); }

// ---- idle income

void CurrencyController::SetCafeIdleIncome(ECafe cafe) {
    const Ref<Kitchen> kitchen = Kitchen::_pInstance();
    const Ref<Bar> bar = Bar::_pInstance();
    const Ref<AdGuy> promoter = AdGuy::_pInstance();
    if (!CafeController::_pExists() || !kitchen || !bar || !promoter) return;

    // Adds an entry of 0 for a new café. If the method returns early below, an income worked out
    // before stays as it was.
    double& income = (*_cafeIdleIncome)[cafe];
    const std::optional<double> bills = SumOfBills(*CafeController::_pInstance());
    const double meanSeconds = (kitchen->_pPrepSpeed() + bar->_pPrepSpeed() + promoter->_pJobTime()) / 3;
    // The times are 0 until the areas have been set up.
    if (!bills || !(meanSeconds > 0)) return;

    // One turn takes the mean of the three times. With times of 4, 6 and 5 seconds the mean is 5,
    // which makes 12 turns a minute; bills of 40 then give 40 * 12 / 60 = 8 per second. Rounding
    // to a whole number can leave 0: bills of 10 at a mean of 30 seconds come to 0.33.
    const double turnsPerMinute = SECONDS_PER_MINUTE / meanSeconds;
    income = std::min(std::nearbyint(*bills * turnsPerMinute / SECONDS_PER_MINUTE), MOST_MONEY);
    SaveManager::SaveField(IdleIncomeKey(cafe), income);
    Log::Info(
        fmt::format("{} - {} idle income set to {}", CURRENCY_LOG_PREFIX, EnumText(cafe), NumberText::Of(income)));
}

double CurrencyController::GetCafeIdleIncome(ECafe cafe) {
    const auto found = _cafeIdleIncome->find(cafe);
    return cafe != ECafe::NULL_ && found != _cafeIdleIncome->end() ? found->second : 0;
}

// ---- adding

double CurrencyController::CreditMoney(ECafe cafe, double amount) {
    double& money = MoneyOf(cafe);
    // Tests for overflow by subtracting, since the sum itself could already be infinite. An amount
    // that does not fit is cut to the room left, and the return value tells AddMoney what to
    // report.
    if (MOST_MONEY - amount < money) amount = MOST_MONEY - money;
    money = std::min(money + amount, MOST_MONEY);
    _OnMoneyValueChanged->Raise();
    return amount;
}

void CurrencyController::AddMoney(double amount, EAddCurrencyReason reason, bool handleAnalytics) {
    const double added = CreditMoney(_cafe, amount);
    if (handleAnalytics) ProjectAnalyticsFacade::OnMoneyAdded(added, reason);
    RequestSaveIfClaimed(reason);
}

void CurrencyController::AddGold(double amount, EAddCurrencyReason reason, bool handleAnalytics) {
    // Nothing is raised, reported or saved for 0, unlike AddMoney, which raises its event even
    // then.
    if (amount == 0) return;
    _gold += amount;
    _OnGoldValueChanged->Raise();
    if (handleAnalytics) ProjectAnalyticsFacade::OnGoldAdded(amount, reason);
    RequestSaveIfClaimed(reason);
}

// The position has no effect: the gold is booked at once, without flying coins.
void CurrencyController::AddGoldFromWorldPosition(double amount, Vec3 /*position*/, EAddCurrencyReason reason) {
    AddGold(amount, reason, true);
}

void CurrencyController::AddMoneyFromUiPositionWithExplosionPfx(double amount, Vec3 screenPoint,
                                                                EAddCurrencyReason reason) {
    // The whole sum is reported here once, because the notes are credited through CreditMoney,
    // which reports nothing.
    ProjectAnalyticsFacade::OnMoneyAdded(amount, reason);
    if (!ScreenLayerTopMain::_pInstance()) return;
    // The amount is split evenly, so 250 flies as ten notes of 25. Each note remembers its café,
    // and that is the one credited on landing.
    const Share note{ECurrencyType::MONEY, amount / NUM_FLYING_NOTES, reason, _cafe};
    for (int i = 0; i < NUM_FLYING_NOTES; ++i) LaunchShare(note, screenPoint);
}

void CurrencyController::AddGoldFromUiPositionWithExplosionPfx(double amount, Vec3 screenPoint,
                                                               EAddCurrencyReason reason) {
    if (!ScreenLayerTopMain::_pInstance()) return;
    ProjectAnalyticsFacade::OnGoldAdded(amount, reason);
    // Only ten coins fly, each worth 1, and the rest is booked at once: of 25 gold, 15 arrive now
    // and 10 by coin. With 3 gold, three coins fly and nothing is booked ahead.
    if (amount > MAX_FLYING_COINS) AddGold(amount - MAX_FLYING_COINS, reason, false);
    const Share coin{ECurrencyType::GOLD, 1, reason, ECafe::NULL_};
    for (int i = 0; i < MAX_FLYING_COINS && i < amount; ++i) LaunchShare(coin, screenPoint);
}

void CurrencyController::LaunchShare(const Share& share, Vec3 screenPoint) {
    const int id = _nextShareId++;
    // The share must be on record before the effect starts, since landing looks it up by id. It
    // also lets the save requested next count the reward before it arrives.
    _sharesInFlight.emplace(id, share);
    RequestSaveIfClaimed(share.reason);

    const Ref<ScreenLayerTopMain> topBar = ScreenLayerTopMain::_pInstance();
    const Callback<> land(*this, [this, id] { LandShare(id); });
    const bool flies = share.currency == ECurrencyType::GOLD
                           ? topBar->DoCoinExplosionFx(screenPoint, land)
                           : topBar->DoCashExplosionFx(screenPoint, land, FLYING_NOTE_SCALE);
    // Without an effect nothing would call back, so the share lands at once.
    if (!flies) LandShare(id);
}

void CurrencyController::LandShare(int id) {
    // Taken out before it is credited, so a save made in between cannot count it twice, and a
    // second landing of the same id does nothing. The extracted node keeps the share alive until
    // the method ends.
    const auto landed = _sharesInFlight.extract(id);
    if (!landed) return;
    const Share& share = landed.mapped();
    if (share.currency == ECurrencyType::GOLD) {
        AddGold(share.amount, share.reason, false);
    } else {
        CreditMoney(share.cafe, share.amount);
    }
}

void CurrencyController::BankMoneyFromManager() {
    const Ref<MoneyCollectionPointController> collectionPoint = MoneyCollectionPointController::_pInstance();
    if (!collectionPoint) return;
    const Ref<Management> management = Management::_pInstance();
    if (management) management->PlayCashExplosionPfx();
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_CASH);

    // The buffs are applied when the manager banks the deposit, so those in force at that moment
    // decide the payout.
    const double amount = BuffModifierController::GetPayout(collectionPoint->_pDepositMoney());
    if (management && CafeController::_pExists())
        CafeController::_pInstance()->ShowCashAmountAtWorldPosition(amount, management->_pManagerPosition());
    AddMoney(amount, EAddCurrencyReason::IN_GAME_EARNINGS, true);
}

void CurrencyController::PrepareForFtue() {
    if (!GameController::_pInstance() || !_pExists()) return;
    // Tops the balance up to the start money and never lowers it: with a start of 100, a balance
    // of 30 gains 70 and one of 150 is left alone.
    const double missing = StartMoney() - _pInstance()->_pMoney();
    if (missing > 0) _pInstance()->AddMoney(missing, EAddCurrencyReason::INITIAL, true);
}

// ---- spending

void CurrencyController::DeductMoney(double amount, EDeductCurrencyReason reason, bool sendAnalyticsEventNow) {
    // Opens no spend event for 0; a free purchase goes through OnDeductNoMoney instead. Nothing
    // here refuses a price that is too high, so callers have to ask HasMoney first.
    if (amount == 0) return;
    _pMoney(Pay(_pMoney(), amount));
    _OnMoneyValueChanged->Raise();
    BeginSpend(ECurrencyType::MONEY, amount, reason, sendAnalyticsEventNow);
}

// Has no early return for 0, so a price of 0 still raises the event and opens a spend event.
void CurrencyController::DeductGold(double amount, EDeductCurrencyReason reason, bool sendAnalyticsEventNow) {
    _gold = Pay(_gold, amount);
    _OnGoldValueChanged->Raise();
    BeginSpend(ECurrencyType::GOLD, amount, reason, sendAnalyticsEventNow);
}

void CurrencyController::DeductMoneyFromTotal(double amount, EDeductCurrencyReason reason, bool sendAnalyticsEventNow) {
    if (amount == 0) return;
    double remaining = amount;
    for (const ECafe cafe : GlobalDefines::CAFES) {
        if (remaining <= 0 || !_cafeMoney.contains(cafe)) continue;
        // Empties the cafés one after the other in the order of CAFES: a price of 120 against 100
        // and 50 leaves 0 and 30. A small rest that remains after rounding in HasTotalMoney is let
        // go.
        const double taken = std::min(remaining, _cafeMoney[cafe]);
        _cafeMoney[cafe] -= taken;
        remaining -= taken;
    }
    _OnMoneyValueChanged->Raise();
    BeginSpend(ECurrencyType::MONEY, amount, reason, sendAnalyticsEventNow);
}

// Opens a spend event of 0, so that the purchase callbacks have one to fill for something that was
// free.
void CurrencyController::OnDeductNoMoney(EDeductCurrencyReason reason, bool sendAnalyticsEventNow) {
    BeginSpend(ECurrencyType::MONEY, 0, reason, sendAnalyticsEventNow);
}

void CurrencyController::OnDeductNoGold(EDeductCurrencyReason reason, bool sendAnalyticsEventNow) {
    BeginSpend(ECurrencyType::GOLD, 0, reason, sendAnalyticsEventNow);
}

void CurrencyController::DeductMoneyFromCafe(double amount, ECafe cafe) {
    // Changes the balance quietly: no event, no spend record and no save request. A café without a
    // balance is not given one.
    if (_cafeMoney.contains(cafe)) _cafeMoney[cafe] = Pay(_cafeMoney[cafe], amount);
}

void CurrencyController::RemoveAllMoneyFromCafe(ECafe cafe) {
    if (_cafeMoney.contains(cafe)) _cafeMoney[cafe] = 0;
}

// There is one spend event for all purchases, so its details must be filled in before the next
// spend begins. With sendNow it goes out before any later callback can add to it; otherwise
// SendDeductCurrencyAnalyticsEvent has to follow.
void CurrencyController::BeginSpend(ECurrencyType currency, double amount, EDeductCurrencyReason reason, bool sendNow) {
    ProjectAnalyticsFacade::SpendCurrencyEvent& spend = ProjectAnalyticsFacade::_pSpendCurrencyEvent();
    spend.BeginSetup(currency, amount, reason);
    spend._pCafe(_cafe);
    if (sendNow) SendDeductCurrencyAnalyticsEvent();
    OnApplicationPauseManager::RequestSave();
}

// Replaces the current café that BeginSpend has put in, so it has to come after the deduction.
void CurrencyController::OnCafePurchased(ECafe cafe) { ProjectAnalyticsFacade::_pSpendCurrencyEvent()._pCafe(cafe); }

void CurrencyController::OnSomethingPurchased(const std::string& thingName, int purchaseLevel) {
    OnSomethingUpgraded(thingName, purchaseLevel);
}

void CurrencyController::OnSomethingUpgraded(const std::string& thingName, int upgradeLevel) {
    ProjectAnalyticsFacade::_pSpendCurrencyEvent()._pItemName(thingName);
    ProjectAnalyticsFacade::_pSpendCurrencyEvent()._pUpgradeLevel(upgradeLevel);
}

void CurrencyController::OnItemAcquired(Ref<InventoryItemBase> item) {
    // Without an item the name in the event stays as it was.
    if (item) ProjectAnalyticsFacade::_pSpendCurrencyEvent()._pItemName(EnumText(item->_pItemType()));
}

void CurrencyController::OnAdSkipped(ProjectAnalyticsFacade::EAdPlacement adPlacement) {
    ProjectAnalyticsFacade::_pSpendCurrencyEvent()._pItemName(EnumText(adPlacement));
}

void CurrencyController::SendDeductCurrencyAnalyticsEvent() {
    ProjectAnalyticsFacade::_pSpendCurrencyEvent().CheckSend();
}
