#include "platform/base/PerRun.h"

#include <vector>

namespace {
struct Value {
    void (*destroy)(void*);
    void* value;
};
std::vector<Value>& Values() {
    static std::vector<Value> values;
    return values;
}
}  // namespace

void Run::AtEnd(void (*destroy)(void*), void* value) { Values().push_back({destroy, value}); }

void Run::End() {
    // A destructor may use, and so make, another value: go on until none is left.
    while (!Values().empty()) {
        const Value last = Values().back();
        Values().pop_back();
        last.destroy(last.value);
    }
    ++_number;
}
