#pragma once

#include <functional>
#include <memory>

#include "platform/base/PerRun.h"
#include "platform/services/Answers.h"

/// Something outside the game that it can ask for. A stand-in of the platform's own serves until somebody puts the real
/// one, or a test's, in its place.
template <class T>
class Service : public std::enable_shared_from_this<T> {
public:
    virtual ~Service() = default;

    static T& Current() {
        if (!*_current) *_current = T::MakeStandIn();
        return **_current;
    }
    /// For the rest of the run.
    static void Replace(std::shared_ptr<T> service) { *_current = std::move(service); }

protected:
    /// Not called any more once the service was replaced.
    void Later(double seconds, std::function<void()> answer) {
        Answers::After(seconds, Callback<>(static_cast<T&>(*this), std::move(answer)));
    }

private:
    static inline PerRun<std::shared_ptr<T>> _current;
};
