#pragma once

#include <memory>
#include <string>
#include <vector>

#include "cafe/people/Character.h"
#include "platform/object/Component.h"

class Customer;
class JobBase;
class Tile;

/// Looks at everybody in the open café after every frame, as a player would, and keeps the café's books.
class CafeWatcher final : public Component {
public:
    static CafeWatcher& Start();

    /// The first few things that looked wrong, one a line.
    const std::string& Faults() const { return _faults; }
    /// Who have been sent to a seat and have not left it yet.
    int GuestsInside() const;

    int guestsSeated = 0;
    int guestsPaid = 0;
    int bills = 0;
    /// With what the buffs add: exactly, and with each bill rounded up.
    double billed = 0, billedRoundedUp = 0;

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    struct Seen {
        Ref<Character> person;
        bool wasThere = false;
        Vec3 position{0};
        Vec3 facing{0};
        float degreesTurnedOnTheSpot = 0;
        float secondsSliding = 0;
        Character::EState state = Character::EState::IDLE;
        std::weak_ptr<JobBase> job;
        /// Of the present state, or a waiter's job.
        float seconds = 0;
    };

    void OnBillPaid(Tile& table, const std::vector<Ref<Customer>>& guests);
    void FindPeople();
    void Watch(Seen& seen);
    void WatchMovement(Seen& seen);
    void WatchProgress(Seen& seen);
    void WatchPools();
    void Report(const Seen& seen, const std::string& what);

    std::vector<Seen> _people;
    std::string _faults;
    int _faultCount = 0;
    long long _frames = 0;
};
