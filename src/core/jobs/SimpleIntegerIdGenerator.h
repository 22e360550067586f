/*
 * Counts up from 0; after Reset, earlier numbers come again.
 */
#pragma once

namespace TovixEngine {

/// 0, 1, 2 ...
class SimpleIntegerIdGenerator {
public:
    int _pNew() { return _next++; }
    void Reset() { _next = 0; }

private:
    int _next = 0;
};

}  // namespace TovixEngine
