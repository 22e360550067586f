#pragma once

#include <optional>
#include <string_view>

#include "platform/base/Enum.h"

// How a visit to each service can end. The first is what usually happens.

/// REWARDED_LATE: the reward is reported after the close. CLOSE_LOST: watched to the end, but the close is never
/// reported.
ENUM(AdvertOutcome, WATCHED, CLOSED_EARLY, NO_FILL, SHOW_FAILED, REWARDED_LATE, CLOSE_LOST)
/// PURCHASING_UNAVAILABLE also refuses the connection to the store, when that comes first.
ENUM(PurchaseOutcome, BOUGHT, USER_CANCELLED, PAYMENT_DECLINED, PURCHASING_UNAVAILABLE, EXISTING_PURCHASE_PENDING,
     PRODUCT_UNAVAILABLE, SIGNATURE_INVALID, DUPLICATE_TRANSACTION, UNKNOWN)
/// OUT_OF_REACH refuses the connection.
ENUM(OfferwallOutcome, EARNED, NOTHING_EARNED, NO_OFFERS, OUT_OF_REACH)
/// The store shows its page only when REVIEWED was said in advance.
ENUM(ReviewOutcome, REVIEWED, REQUEST_REFUSED, REVIEW_FAILED)

/// Stands in for the player at the pages of services where nobody can press: in tests, and without a window. What is
/// said in advance also holds where somebody could.
///
///     PlayerScript::Next(AdvertOutcome::CLOSED_EARLY);
class PlayerScript {
public:
    /// Holds for one visit. Several of a kind wait in line.
    template <NamedEnum Outcome>
    static void Next(Outcome outcome) {
        Add(TableOf<Outcome>(), static_cast<long long>(outcome));
    }
    /// By its text, such as "CLOSED_EARLY". False when no service knows it.
    static bool Next(std::string_view outcome);
    static bool Knows(std::string_view outcome);

    /// How long the script leaves a page open, in seconds of the run.
    static void SetSeconds(double seconds);
    static double Seconds();
    /// Somebody sits in front of a window and can press.
    static void SetPlayerPresent(bool isPresent);
    static bool IsPlayerPresent();

    /// For services: how this visit ends. None when it is the player's to say.
    template <NamedEnum Outcome>
    static std::optional<Outcome> Take() {
        if (const auto next = TakeNext(TableOf<Outcome>())) return static_cast<Outcome>(*next);
        return IsPlayerPresent() ? std::nullopt : std::optional(Outcome{});
    }
    /// Takes the next one only if it is this.
    template <NamedEnum Outcome>
    static bool TakeIf(Outcome outcome) {
        return TakeNext(TableOf<Outcome>(), static_cast<long long>(outcome)).has_value();
    }

private:
    static void Add(const EnumTable& kind, long long outcome);
    static std::optional<long long> TakeNext(const EnumTable& kind, std::optional<long long> wanted = {});
};
