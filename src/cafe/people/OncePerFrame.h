#pragma once

#include "platform/frame/Clock.h"

/// An answer that is the same for all people, and too dear for each of them to look up in every frame.
template <class T>
class OncePerFrame {
public:
    template <class LookUp>
    T Get(LookUp lookUp) {
        if (const long long frame = Clock::Frame(); frame != _frame) {
            _value = lookUp();
            _frame = frame;
        }
        return _value;
    }

private:
    long long _frame = -1;
    T _value{};
};
