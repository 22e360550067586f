#pragma once

#include <new>
#include <utility>

/// One run of the app, from its start to its quit. Tests make many in one process.
class Run {
public:
    static unsigned Number() { return _number; }
    /// Ends the present run: every PerRun value goes, the newest first, and is made afresh when next used.
    static void End();
    static void AtEnd(void (*destroy)(void*), void* value);

private:
    static inline unsigned _number = 1;
};

/// Class-wide state that starts afresh with every run of the app. Made on first use.
template <class T>
class PerRun {
public:
    constexpr PerRun() = default;
    PerRun(const PerRun&) = delete;
    PerRun& operator=(const PerRun&) = delete;

    T& operator*() {
        if (_madeIn != Run::Number()) Make();
        return *reinterpret_cast<T*>(_memory);
    }
    T* operator->() { return &**this; }
    operator T&() { return **this; }
    template <class Value>
    T& operator=(Value&& value) {
        return **this = std::forward<Value>(value);
    }

private:
    void Make() {
        new (_memory) T();
        _madeIn = Run::Number();
        Run::AtEnd(
            [](void* value) {
                auto* self = static_cast<PerRun*>(value);
                reinterpret_cast<T*>(self->_memory)->~T();
                self->_madeIn = 0;  // whoever goes later may still ask for it
            },
            this);
    }

    // Raw memory: T may be a record that is still incomplete where the static is declared.
    unsigned _madeIn = 0;
    alignas(T) unsigned char _memory[sizeof(T)] = {};
};
