/*
 * Keeps a separate line of waiting outcomes for each kind of service visit, so that kinds do not
 * hold each other up. Both forms of Next put outcomes at the end through Add; Take and TakeIf
 * remove them from the front through TakeNext. The page time and the player's presence lie in the
 * same state.
 */
#include "platform/services/PlayerScript.h"

#include <deque>
#include <map>

#include "platform/base/PerRun.h"

namespace {
struct State {
    // Keyed by the address of the enum's table, so TableOf must give the same object at each call.
    std::map<const EnumTable*, std::deque<long long>> waiting;
    double seconds = 1;
    bool isPlayerPresent = false;
};
PerRun<State> script;

/// The kind of outcome with that text.
const EnumTable* Find(std::string_view outcome) {
    for (const EnumTable* kind : {&TableOf<AdvertOutcome>(), &TableOf<PurchaseOutcome>(), &TableOf<OfferwallOutcome>(),
                                  &TableOf<ReviewOutcome>()}) {
        if (kind->Value(outcome)) return kind;
    }
    return nullptr;
}
}  // namespace

bool PlayerScript::Knows(std::string_view outcome) { return Find(outcome) != nullptr; }

bool PlayerScript::Next(std::string_view outcome) {
    const EnumTable* kind = Find(outcome);
    if (kind) Add(*kind, *kind->Value(outcome));
    return kind != nullptr;
}

void PlayerScript::Add(const EnumTable& kind, long long outcome) { script->waiting[&kind].push_back(outcome); }

std::optional<long long> PlayerScript::TakeNext(const EnumTable& kind, std::optional<long long> wanted) {
    std::deque<long long>& waiting = script->waiting[&kind];
    // A wanted outcome is compared with the front alone: with NO_FILL and then CLOSED_EARLY
    // waiting, asking for CLOSED_EARLY gives none and leaves both in line.
    if (waiting.empty() || (wanted && *wanted != waiting.front())) return {};
    const long long next = waiting.front();
    waiting.pop_front();
    return next;
}

void PlayerScript::SetSeconds(double seconds) { script->seconds = seconds; }
double PlayerScript::Seconds() { return script->seconds; }
void PlayerScript::SetPlayerPresent(bool isPresent) { script->isPlayerPresent = isPresent; }
bool PlayerScript::IsPlayerPresent() { return script->isPlayerPresent; }
