#include "flow/TimedEventController.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>
#include <utility>
#include <vector>

#include "economy/inventory/ResearchController.h"
#include "flow/GameSessionTimeController.h"
#include "gamedata/GlobalDefines.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"
#include "platform/object/Registration.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

REGISTER(TimedEventController)

namespace {
/// Some sixty years: a few of these can be added without overflow.
constexpr double LONGEST_COUNTDOWN_SECONDS = 2e9;
constexpr int SIGNIFICANT_DIGITS_OF_FLOAT = 7;

std::chrono::nanoseconds ToCountdown(double seconds) {
    if (std::isnan(seconds)) return {};
    const double bounded = std::clamp(seconds, -LONGEST_COUNTDOWN_SECONDS, LONGEST_COUNTDOWN_SECONDS);
    return std::chrono::round<std::chrono::nanoseconds>(std::chrono::duration<double>(bounded));
}

/// By its decimal digits: 0.1f stands for 0.1, not for 0.100000001.
std::chrono::nanoseconds ToCountdown(float seconds) {
    char digits[32];
    const auto written = std::to_chars(std::begin(digits), std::end(digits), seconds, std::chars_format::scientific,
                                       SIGNIFICANT_DIGITS_OF_FLOAT - 1);
    double rounded = 0;
    std::from_chars(digits, written.ptr, rounded);
    return ToCountdown(rounded);
}

double CountdownSeconds(std::chrono::nanoseconds left) { return std::chrono::duration<double>(left).count(); }

/// Plain decimal notation, of a time that is not negative.
std::string CountdownText(std::chrono::nanoseconds left) {
    constexpr long long PER_SECOND = std::nano::den;
    std::string text = fmt::format("{}.{:09}", left.count() / PER_SECOND, left.count() % PER_SECOND);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    return text;
}
}  // namespace

void TimedEventController::AddEventTimer(std::string_view eventId, float seconds) {
    Initialise();
    (*_eventTimers)[std::string(eventId)] = ToCountdown(seconds);
    SaveEventTimers();
}

void TimedEventController::RemoveEventTimer(std::string_view eventId) {
    Initialise();
    _eventTimers->erase(std::string(eventId));
    SaveEventTimers();
}

void TimedEventController::AddToEventTime(std::string_view eventId, float secondsToAdd, float maxSeconds) {
    if (!IsTimedEventActive(eventId)) {
        AddEventTimer(eventId, secondsToAdd);
        return;
    }
    Duration& left = _eventTimers->find(eventId)->second;
    left = std::min(left + ToCountdown(secondsToAdd), ToCountdown(maxSeconds));
}

void TimedEventController::ReduceEventTime(std::string_view eventId, float secondsToTake, float minSeconds) {
    const auto timer = _eventTimers->find(eventId);
    if (timer == _eventTimers->end()) return;
    timer->second = std::max(timer->second - ToCountdown(secondsToTake), ToCountdown(minSeconds));
}

bool TimedEventController::IsTimedEventActive(std::string_view eventId) {
    const auto timer = _eventTimers->find(eventId);
    return timer != _eventTimers->end() && timer->second > Duration::zero();
}

bool TimedEventController::TryGetEventTime(std::string_view eventId, float& seconds) {
    const auto timer = _eventTimers->find(eventId);
    const bool isFound = timer != _eventTimers->end();
    seconds = isFound ? static_cast<float>(CountdownSeconds(timer->second)) : 0;
    return isFound;
}

float TimedEventController::GetTimedEventNormalised(std::string_view eventId, float maxSeconds) {
    float seconds = 0;
    return TryGetEventTime(eventId, seconds) && maxSeconds != 0 ? seconds / maxSeconds : 0;
}

void TimedEventController::OnCreate() {
    Component::OnCreate();
    Initialise();
}

void TimedEventController::OnUpdate() {
    Component::OnUpdate();
    if (_eventTimers->empty() || std::exchange(*_lastTickedFrame, Clock::Frame()) == Clock::Frame()) return;
    const Duration passed = ToCountdown(Clock::Delta());
    for (auto& [eventId, left] : *_eventTimers) left -= passed;
}

void TimedEventController::Initialise() {
    if (std::exchange(*_isInitialised, true)) return;
    // First, so that on a resume the clock knows the time away before the countdowns ask for it.
    GameSessionTimeController::Initialise();
    LoadEventTimers();
    OnApplicationPauseManager::RegisterOnPauseCallBack<&SaveEventTimers>();
    OnApplicationPauseManager::RegisterOnSaveCallBack<&SaveEventTimers>();
    OnApplicationPauseManager::RegisterOnResumeCallBack<&LoadEventTimers>();
    SaveManager::_OnDeleteSave->Add<&OnDeleteSave>();
}

void TimedEventController::SaveEventTimers() {
    std::vector<std::string> entries;
    for (const auto& [eventId, left] : *_eventTimers) {
        // A research that has run out stands for an item, which is drawn only when the player comes to its café.
        if (left > Duration::zero() || eventId.ends_with(ResearchController::EVENT_ID_SUFFIX))
            entries.push_back(eventId + "|" + CountdownText(std::max(left, Duration::zero())));
    }
    if (entries.empty()) {
        SaveManager::DeleteKey(GlobalDefines::SK_EVENT_TIMERS);
        return;
    }
    SaveManager::SaveField(GlobalDefines::SK_EVENT_TIMERS, fmt::to_string(fmt::join(entries, "~")));
    // The list holds for this moment. With an older stamp, time already played would be taken off again after a crash.
    GameSessionTimeController::SaveSessionTimes();
}

void TimedEventController::LoadEventTimers() {
    _eventTimers->clear();
    if (!SaveManager::HasKey(GlobalDefines::SK_EVENT_TIMERS)) return;

    const double secondsAway = GameSessionTimeController::GetTimePassedSinceLastSessionSeconds();
    const auto text = SaveManager::LoadField<std::string>(GlobalDefines::SK_EVENT_TIMERS);
    for (const std::string_view entry : Text::Split(text, '~')) LoadEventTimer(entry, secondsAway);

    // The stored list is used up. The reduced one takes its place in the same write, so that a crash loses nothing.
    SaveEventTimers();
    SaveManager::SaveAll();
}

void TimedEventController::LoadEventTimer(std::string_view entry, double secondsAway) {
    const std::vector<std::string_view> parts = Text::Split(entry, '|');
    const std::optional<double> seconds = parts.size() == 2 ? NumberText::ToDouble(parts.back()) : std::nullopt;
    if (!seconds || !(std::abs(*seconds) <= LONGEST_COUNTDOWN_SECONDS)) {
        Log::Warning(fmt::format("[TimedEventController] A saved countdown cannot be read: {}", entry));
        return;
    }
    (*_eventTimers)[std::string(parts.front())] = ToCountdown(*seconds - secondsAway);
}
