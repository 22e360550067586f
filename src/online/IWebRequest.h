#pragma once

#include <functional>
#include <string>

#include "platform/object/Owner.h"

/// Work that a queue starts and waits for. Held by a shared pointer.
class IWebRequest {
public:
    virtual ~IWebRequest() = default;

    virtual void Send() = 0;
    /// Adds a listener for the one report that ends each run, good or bad. Nothing takes it away again.
    virtual void _pOnResult(const Owner& owner, std::function<void()> action) = 0;
    /// For logs.
    virtual std::string ToString() const = 0;
};
