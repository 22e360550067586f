/*
 * Collects the start-up jobs, puts them in order and hands them to a JobManager that is updated
 * every frame. Jobs come in through addToQueue, which may sort them by the numbers in their names
 * and turn that order into dependencies. OnInitialise creates the manager, and OnStart sets the
 * time that lets jobs start and queues the children again with their final dependencies.
 */
#include "core/startup/InitialisationFacade.h"

#include <algorithm>
#include <cstdint>

#include "core/startup/InitialisationObject.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"

REGISTER(InitialisationFacade)

namespace {
constexpr double SECONDS_TO_REMINDER = 10;

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsNumbered(std::string_view name) { return !name.empty() && IsDigit(name.front()); }

/// The number at the beginning, or 0, which is taken off the text.
int TakeNumber(std::string_view& text) {
    // Unsigned, because overflow of a signed number would be undefined.
    std::uint32_t number = 0;  // wraps, however many digits there are
    for (; IsNumbered(text); text.remove_prefix(1))
        number = number * 10 + static_cast<std::uint32_t>(text.front() - '0');
    return static_cast<int>(number);
}
}  // namespace

void InitialisationFacade::OnInitialise() {
    TovixMonoSingleton::OnInitialise();
    _jobManager = std::make_unique<JobManager>(*this);
    _jobManager->_pOnAllJobsFinished().Add(*this, [this] { _onFinished.OnEvent(); });
}

void InitialisationFacade::OnStart() {
    TovixMonoSingleton::OnStart();
    _queueStartTime = static_cast<float>(Clock::RealTime());
    _nextReminderTime = Clock::RealTime() + SECONDS_TO_REMINDER;
    // Those that came later may have been sorted in before these. One that has not queued itself stays out.
    for (const SceneObject* child : Object().Children()) {
        const Ref<InitialisationObject> job = child->Get<InitialisationObject>();
        // If "2 B" is queued before "1 A", it is registered without having to wait; sorting in "1
        // A" later adds the dependency to "2 B", and this second call passes it on.
        if (std::ranges::find(_objects, job) != _objects.end()) addToQueue(job);
    }
}

void InitialisationFacade::OnUpdate() {
    TovixMonoSingleton::OnUpdate();
    if (!_jobManager) return;
    _jobManager->Update();
    if (_pHasFinished()) {
        // Pushed forward while nothing is pending, so that a job queued later gets the full ten
        // seconds before the first reminder.
        _nextReminderTime = Clock::RealTime() + SECONDS_TO_REMINDER;
    } else if (Clock::RealTime() >= _nextReminderTime) {
        _nextReminderTime = Clock::RealTime() + SECONDS_TO_REMINDER;
        Log::Info("[InitialisationFacade] Still waiting for " + _jobManager->DescribeUnfinishedJobs());
    }
}

void InitialisationFacade::addToQueue(Ref<InitialisationObject> object) {
    if (!object) return;
    if (std::ranges::find(_objects, object) == _objects.end()) {
        _objects.push_back(object);
        if (_orderByNumberPrefix) SortByNumberPrefix();
    }
    if (!_jobManager) return;
    _jobManager->RegisterJob(object, false);
    for (const Ref<InitialisationObject>& dependency : object->_initDepends)
        _jobManager->AddDependency(object, dependency);
    // Enabled last, when all its dependencies have been passed on.
    _jobManager->EnableJob(object);
}

void InitialisationFacade::removeFromQueue(Ref<InitialisationObject> object) {
    if (!object) return;
    if (_jobManager) _jobManager->UnregisterJob(object);
    std::erase(_objects, object);
}

bool InitialisationFacade::IsBefore(std::string_view a, std::string_view b) {
    if (!IsNumbered(a) || !IsNumbered(b)) return !IsNumbered(a) && IsNumbered(b);
    while (true) {
        const int numberA = TakeNumber(a);
        const int numberB = TakeNumber(b);
        // For "1.2" and "1.10" the first round finds 1 and 1, and the second finds 2 and 10, so
        // "1.2" comes first. A name that has run out of parts counts as 0: "1" comes before "1.2"
        // but equals "1.0".
        if (numberA != numberB) return numberA < numberB;
        const bool hasMoreA = a.starts_with('.');
        const bool hasMoreB = b.starts_with('.');
        if (!hasMoreA && !hasMoreB) return false;
        if (hasMoreA) a.remove_prefix(1);
        if (hasMoreB) b.remove_prefix(1);
    }
}

void InitialisationFacade::SortByNumberPrefix() {
    // Equal numbers must keep their order: two that changed places would each wait for the other.
    std::ranges::stable_sort(_objects, &IsBefore,
                             [](const auto& object) -> std::string_view { return object->Name(); });
    // Names without a number sort to the front, so everything from here on is numbered. Each is
    // made to wait for the one before it.
    const auto first = std::ranges::find_if(_objects, [](const auto& object) { return IsNumbered(object->Name()); });
    if (first == _objects.end()) return;
    for (auto object = first + 1; object != _objects.end(); ++object) {
        auto& dependencies = (*object)->_initDepends;
        if (std::ranges::find(dependencies, *(object - 1)) == dependencies.end()) dependencies.push_back(*(object - 1));
    }
}
