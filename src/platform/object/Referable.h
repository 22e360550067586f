#pragma once

#include <cstddef>
#include <cstdint>

/// Something that a Ref can point to and find gone: objects, components, data assets.
/// Each has a slot; the slot's generation moves on when its holder is gone.
class Referable {
public:
    Referable();
    virtual ~Referable();
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;

    std::uint32_t Slot() const { return _slot; }
    std::uint32_t Generation() const { return _generation; }
    static bool IsThere(std::uint32_t slot, std::uint32_t generation) { return _generations[slot] == generation; }

protected:
    /// From now on every reference to this tests as gone. The memory may live on for a while.
    void BecomeGone();

private:
    static void Grow();

    // Slot 0 belongs to nobody, with a generation that no reference has.
    static inline std::uint32_t _nobody[1] = {1};
    static inline std::uint32_t* _generations = _nobody;

    std::uint32_t _slot;
    std::uint32_t _generation;
};
