/*
 * Keeps the buffs that the player owns and works out what they and the running boosts do to
 * earnings. RunStartUpJob loads the owned types, hooks up saving and loading, and lets the remote
 * configuration tune the modifiers. In-game earnings then combine the owned types, the cash boost,
 * whose countdown TimedEventController holds, and the bonuses of dishes and stars. Offline
 * earnings use the owned types and the cash boost alone. For them SaveCashBoostAtExit stores what
 * is left of the boost, and GetEarningsSinceExit reads it back.
 */
#include "economy/buffs/BuffModifierController.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <string_view>

#include "cafe/CafeController.h"
#include "cafe/areas/Management.h"
#include "core/jobs/EnumUtils.h"
#include "economy/buffs/BuffModifier.h"
#include "economy/inventory/InventoryController.h"
#include "economy/inventory/StarRatingController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "online/RemoteConfigFacade.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/io/Text.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

REGISTER(BuffModifierController)

using TovixEngine::BaaS::RemoteConfigFacade;

namespace {

using Buff = GameDefines::EBuffModifierType;

constexpr std::string_view BUFF_LOG_PREFIX = "[BuffModifierController] ";

/// A value of a modifier that the remote configuration may set, to anything from 0 to the limit.
struct TunedField {
    std::string_view name;
    // The getter and setter share one name, and the types of these pointers choose between them.
    // That lets TuneModifier serve every tuned value.
    double (BuffModifier::*get)() const;
    void (BuffModifier::*set)(double);
    double limit;
};
constexpr double LONGEST_BOOST_SECONDS = 365 * 24 * 3600;
constexpr double LARGEST_BOOST_MULTIPLIER = 1000;
constexpr TunedField TUNED_DURATION{"Duration", &BuffModifier::_pDuration, &BuffModifier::_pDuration,
                                    LONGEST_BOOST_SECONDS};
constexpr TunedField TUNED_MAX{"Max", &BuffModifier::_pMax, &BuffModifier::_pMax, LONGEST_BOOST_SECONDS};
constexpr TunedField TUNED_MULTIPLIER{"Multiplier", &BuffModifier::_pMultiplier, &BuffModifier::_pMultiplier,
                                      LARGEST_BOOST_MULTIPLIER};

struct BuffTuning {
    std::string_view key;
    Buff type;
    TunedField field;
};
constexpr std::array<BuffTuning, 8> BUFF_TUNINGS{{
    {"BDRH_D", Buff::MOD_RUSH_HOUR, TUNED_DURATION},
    {"RT_IPAW", Buff::MOD_2X_CASH_BOOST, TUNED_DURATION},
    {"RT_MWA", Buff::MOD_2X_CASH_BOOST, TUNED_MULTIPLIER},
    {"RT_MD", Buff::MOD_2X_CASH_BOOST, TUNED_MAX},
    {"BDFF_D", Buff::MOD_FEEDING_FRENZY, TUNED_DURATION},
    {"BDFF_M", Buff::MOD_FEEDING_FRENZY, TUNED_MULTIPLIER},
    {"BDFSB_D", Buff::MOD_MOVEMENT_SPEED_BOOST, TUNED_DURATION},
    {"BDFSB_M", Buff::MOD_MOVEMENT_SPEED_BOOST, TUNED_MULTIPLIER},
}};

/// Answers whether the modifier changed.
bool TuneModifier(Ref<BuffModifier> modifier, const BuffTuning& tuning, const Json& data) {
    const TunedField& field = tuning.field;
    if (!modifier) {
        Log::Error(fmt::format("{}SetMod{}FromJson: Failed to find mod: {}", BUFF_LOG_PREFIX, field.name,
                               EnumText(tuning.type)));
        return false;
    }
    double value = (*modifier.*field.get)();
    const std::string name = fmt::format("{}-{}", EnumText(tuning.type), field.name);
    // The modifier is written only when the helper answers true; otherwise it keeps its present
    // value.
    if (!RemoteConfigFacade::SetDoubleHelper(name, value, data, {}, 0, field.limit)) return false;
    (*modifier.*field.set)(value);
    return true;
}

/// The seconds that were left of it.
std::string CashBoostAtExitKey(GameDefines::ECafe cafe) { return "CASH_BOOST_AT_EXIT_" + EnumText(cafe); }

// The share is a fraction: 200 raised by 0.5 gives 300. A share of zero or less changes nothing,
// so a bonus cannot turn into a loss.
double RaisedByShare(double value, double share) { return share > 0 ? value + value * share : value; }

}  // namespace

void BuffModifierController::OnDestroy() {
    // These are the clones that GetBuffModifier made; the assets they came from are not released
    // here.
    for (const Ref<BuffModifier>& modifier : _runtimeBuffModifiers) Resources::Release(modifier);
    WithInstance::OnDestroy();
}

void BuffModifierController::RunStartUpJob() {
    // The saved list is read before the save callbacks are registered, so that they cannot write
    // over it first.
    Load();
    OnApplicationPauseManager::RegisterOnPauseCallBack<&Save>();
    OnApplicationPauseManager::RegisterOnSaveCallBack<&Save>();
    OnApplicationPauseManager::RegisterOnResumeCallBack<&Load>();
    SaveManager::_OnDeleteSave->Remove<&OnDeleteSave>();  // an earlier scene's
    SaveManager::_OnDeleteSave->Add<&OnDeleteSave>();

    // The configuration may have arrived before this job runs, and then it is used at once instead
    // of waiting for the event.
    if (RemoteConfigFacade::_pIsConfigDataReady()) {
        ProcessRemoteConfigData();
    } else {
        RemoteConfigFacade::_OnConfigDataReady->Add<&BuffModifierController::ProcessRemoteConfigData>(*this);
    }
    CafeController::_OnEnterCafe->Add<&BuffModifierController::OnEnterCafe>(*this);
}

void BuffModifierController::OnEnterCafe(ECafe cafe) {
    // IsCashBoostRunning knows the café only through this id, so in-game earnings follow the boost
    // of the café that was entered last.
    _2xCashBoostEventId = GetEventId(cafe, Buff::MOD_2X_CASH_BOOST);
}

void BuffModifierController::ProcessRemoteConfigData() {
    const Json section = RemoteConfigFacade::_pInstance()->GetConfigDataSection("RewardedAdverts");
    RemoteConfigFacade::ProcessArrayHelper(section, "Key", "Value", [this](const std::string& key, const Json& data) {
        const auto tuning = std::ranges::find(BUFF_TUNINGS, key, &BuffTuning::key);
        // A key that is not in the table answers false. Several keys may tune one modifier, as
        // three do for MOD_2X_CASH_BOOST.
        return tuning != BUFF_TUNINGS.end() && TuneModifier(GetBuffModifier(tuning->type), *tuning, data);
    });
}

// ---- values

Ref<BuffModifier> BuffModifierController::GetBuffModifier(EBuffModifierType type) {
    // Cloned on first use, so that tuning changes the copies and leaves the assets as they are. An
    // empty slot stays empty and is skipped by the search below.
    if (_runtimeBuffModifiers.empty()) {
        for (const Ref<BuffModifier>& asset : _buffModifiers)
            _runtimeBuffModifiers.push_back(asset ? Resources::Clone(*asset) : Ref<BuffModifier>());
    }
    for (const Ref<BuffModifier>& modifier : _runtimeBuffModifiers) {
        // The first match wins if two assets have the same type.
        if (modifier && modifier->_pType() == type) return modifier;
    }
    return {};
}

Ref<BuffModifier> BuffModifierController::GetModifier(EBuffModifierType type) {
    return _pInstance() ? _pInstance()->GetBuffModifier(type) : Ref<BuffModifier>();
}

double BuffModifierController::GetBuffMultiplier(EBuffModifierType type) {
    const Ref<BuffModifier> modifier = GetModifier(type);
    return modifier ? modifier->_pMultiplier() : 0;
}

double BuffModifierController::GetBuffAddition(EBuffModifierType type) {
    const Ref<BuffModifier> modifier = GetModifier(type);
    return modifier ? modifier->_pAddition() : 0;
}

// ---- owned modifiers

bool BuffModifierController::IsBuffModifierActive(EBuffModifierType type) {
    return std::ranges::count(*_activeBuffModifers, type) > 0;
}

void BuffModifierController::AddBuffModifierByType(EBuffModifierType type) {
    Log::Info(fmt::format("{} AddBuffModifierByType: {}", BUFF_LOG_PREFIX, EnumText(type)));
    // A type is held once, however often it is granted. The save and the event follow even when it
    // was there already.
    if (!IsBuffModifierActive(type)) _activeBuffModifers->push_back(type);
    OnApplicationPauseManager::RequestSave();
    _OnApplyBuffModifier->Raise(type);
}

void BuffModifierController::RemoveBuffModifier(EBuffModifierType type) { std::erase(*_activeBuffModifers, type); }

void BuffModifierController::SetManagementOfflineEarningsCapModLevel(ECafe cafe, int level) {
    (*_managementOfflineEarningCapUpgradeModLevel)[cafe] = level;
}

void BuffModifierController::Save() {
    if (_activeBuffModifers->empty()) return;
    SaveManager::SaveField(GlobalDefines::SK_BUFF_MODIFERS,
                           TovixEngine::EnumUtils::JoinNames(*_activeBuffModifers, '~'));
}

void BuffModifierController::Load() {
    // Without a saved list, the one in memory stays.
    if (!SaveManager::HasKey(GlobalDefines::SK_BUFF_MODIFERS)) return;
    // Every resume loads again, so without this the types would be listed twice.
    _activeBuffModifers->clear();
    const auto saved = SaveManager::LoadField<std::string>(GlobalDefines::SK_BUFF_MODIFERS);
    for (const std::string_view name : Text::Split(saved, '~')) {
        // A name that is no longer in the enum is passed over with a warning, and the others still
        // load.
        if (const auto type = EnumFromText<Buff>(name)) {
            _activeBuffModifers->push_back(*type);
            Log::Info(fmt::format("{} Loading modifier: {}", BUFF_LOG_PREFIX, name));
        } else {
            Log::Warning(fmt::format("{}The saved modifier '{}' is unknown", BUFF_LOG_PREFIX, name));
        }
    }
}

void BuffModifierController::OnDeleteSave() {
    _activeBuffModifers->clear();
    // The levels are only kept copies; once they are gone, OfflineEarningsCapLevel asks Management
    // again.
    _managementOfflineEarningCapUpgradeModLevel->clear();
}

// ---- timed boosts

std::string BuffModifierController::GetEventId(ECafe cafe, EBuffModifierType type) {
    // The café is part of the id, so the same boost has a separate countdown in each café.
    return EnumText(cafe) + EnumText(type);
}

bool BuffModifierController::TryGetEventModifierRemainingTime(const std::string& eventId, float& seconds) {
    if (TimedEventController::TryGetEventTime(eventId, seconds) && seconds > 0) return true;
    // Set to 0 on failure, so that a caller may use the seconds without looking at the answer, as
    // SaveCashBoostAtExit does.
    seconds = 0;
    return false;
}

void BuffModifierController::AddToEventModifier(const std::string& eventId, float duration, float max) {
    TimedEventController::AddToEventTime(eventId, duration, max);
    OnApplicationPauseManager::RequestSave();
}

void BuffModifierController::SaveCashBoostAtExit(ECafe cafe) {
    float seconds = 0;
    TryGetEventModifierRemainingTime(GetEventId(cafe, Buff::MOD_2X_CASH_BOOST), seconds);
    // Also written when nothing is left, or the next absence would be paid with the seconds of an
    // earlier exit.
    SaveManager::SaveField(CashBoostAtExitKey(cafe), seconds);
}

// ---- buffed values

double BuffModifierController::ApplyModifersToCurrencyValue(GameDefines::ERevenueStream valueType, double value,
                                                            ECafe /*cafe*/) {
    switch (valueType) {
        case GameDefines::ERevenueStream::INGAME_EARNINGS:
            return BuffInGameEarnings(value);
        case GameDefines::ERevenueStream::OFFLINE_EARNINGS:
            // The value is taken as the income of one second. With a running boost of 2 it is
            // worth 1 + 1 * (2 - 1) = 2 seconds.
            return BuffOfflineEarnings(value, 1, IsCashBoostRunning() ? 1 : 0);
        default:
            // Any other stream yields 0, not the unchanged value.
            return 0;
    }
}

double BuffModifierController::BuffInGameEarnings(double value) {
    const double ownedPercentage =
        SumOfOwnedAdditions({Buff::MOD_PLUS_50_EARNINGS, Buff::MOD_PLUS_100_EARNINGS, Buff::MOD_PLUS_200_EARNINGS});
    // Already a fraction, unlike the owned and star bonuses, which are percentages and are divided
    // by 100 below.
    const double dishShare = InventoryController::TotalCollectedMenuItemBuffAmount(
        GameDefines::EMenuItemBuffType::CAFE_INCOME, GameController::_pCurrentCafe());
    const double starPercentage =
        StarRatingController::_pExists() ? StarRatingController::_pInstance()->GetIncomeBonusPercentage() : 0;

    // Owned percentages are added to each other, but the sources multiply. A value of 100 with 150
    // owned percent becomes 250, a cash boost of 2 makes it 500, a dish share of 0.1 makes it 550,
    // and 20 percent for stars makes it 660.
    value *= MultiplierIfOwned(Buff::MOD_DOUBLE_INGAME_EARNINGS_FOREVER);
    value = RaisedByShare(value, ownedPercentage / 100);
    if (IsCashBoostRunning()) value *= CashBoostMultiplier();
    value = RaisedByShare(value, dishShare);
    return RaisedByShare(value, starPercentage / 100);
}

double BuffModifierController::GetEarningsSinceExit(ECafe cafe, double idleIncome, double seconds) {
    const auto boostAtExit = SaveManager::LoadField<float>(CashBoostAtExitKey(cafe));
    // The boost cannot have run longer than the absence: with 900 seconds left at exit, 600
    // seconds away give 600 boosted ones, and 3600 give 900. A negative number counts as 0.
    return BuffOfflineEarnings(idleIncome, seconds, std::max(0.0, std::min<double>(seconds, boostAtExit)));
}

double BuffModifierController::GetPayout(double bill) {
    // Rounded up once, after all buffs, so 10.2 pays 11.
    return std::ceil(ApplyModifersToCurrencyValue(GameDefines::ERevenueStream::INGAME_EARNINGS, bill,
                                                  GameController::_pCurrentCafe()));
}

double BuffModifierController::BuffOfflineEarnings(double income, double seconds, double boostedSeconds) {
    // The boosted seconds are already contained in the seconds, so only their extra worth is
    // added: 3600 seconds, 900 of them boosted by 2, are worth 4500.
    const double secondsWorth = seconds + boostedSeconds * (CashBoostMultiplier() - 1);
    return income * secondsWorth * MultiplierIfOwned(Buff::MOD_DOUBLE_OFFLINE_EARNINGS_FOREVER);
}

int BuffModifierController::OfflineEarningsCapLevel(ECafe cafe) {
    // Management is asked only at the first question about a café. After that the kept level
    // answers, so an upgrade has to be reported through SetManagementOfflineEarningsCapModLevel.
    const auto [level, isNew] = _managementOfflineEarningCapUpgradeModLevel->try_emplace(cafe);
    if (isNew) level->second = Management::LoadOfflineEarningsUpgradeLevel(cafe);
    return level->second;
}

double BuffModifierController::ApplyModifersToOfflineEarningsCap(double seconds, ECafe cafe) {
    // Each level adds the same time: at 1800 seconds a level, level 3 adds 5400. Without game data
    // the levels add nothing.
    if (const Ref<GameData> data = GameController::_pGameData())
        seconds += data->_pOfflineEarningsUpgradeSeconds() * OfflineEarningsCapLevel(cafe);
    const double ownedSeconds =
        SumOfOwnedAdditions({Buff::MOD_PLUS_1_HOUR_OFFLINE_EARNINGS_CAP, Buff::MOD_PLUS_3_HOUR_OFFLINE_EARNINGS_CAP,
                             Buff::MOD_PLUS_8_HOUR_OFFLINE_EARNINGS_CAP});
    // Additions that sum to less than 0 do not shorten the cap.
    return seconds + std::max(ownedSeconds, 0.0);
}

double BuffModifierController::MultiplierIfOwned(EBuffModifierType type) {
    // The 1 leaves a product unchanged when the type is not owned.
    return IsBuffModifierActive(type) ? GetBuffMultiplier(type) : 1;
}

double BuffModifierController::SumOfOwnedAdditions(std::initializer_list<EBuffModifierType> types) {
    double sum = 0;
    for (const Buff type : types) {
        if (IsBuffModifierActive(type)) sum += GetBuffAddition(type);
    }
    return sum;
}

bool BuffModifierController::IsCashBoostRunning() {
    // Without an instance there is no event id to ask for, and the boost counts as not running.
    return _pInstance() && TimedEventController::IsTimedEventActive(_pInstance()->_2xCashBoostEventId);
}

double BuffModifierController::CashBoostMultiplier() {
    const double multiplier = GetBuffMultiplier(Buff::MOD_2X_CASH_BOOST);
    // A missing modifier answers 0, which would wipe out the earnings. With 1 the boost has no
    // effect, and boosted seconds count like any others.
    return multiplier > 0 ? multiplier : 1;
}
