/*
 * Hands out slots from a stack of free ones and moves a slot's generation on when its holder goes,
 * so an old pair of slot and generation no longer matches.
 */
#include "platform/object/Referable.h"

#include <algorithm>
#include <vector>

namespace {
std::uint32_t slotCount = 1;
std::vector<std::uint32_t>& FreeSlots() {
    static auto* slots = new std::vector<std::uint32_t>();  // outlives everything static that holds a component
    return *slots;
}
}  // namespace

Referable::Referable() {
    if (FreeSlots().empty()) Grow();
    _slot = FreeSlots().back();
    FreeSlots().pop_back();
    _generation = _generations[_slot];
}

Referable::~Referable() {
    BecomeGone();
    FreeSlots().push_back(_slot);
}

void Referable::BecomeGone() {
    // The destructor calls this again after an earlier call; the comparison lets the generation
    // move only once.
    if (_generations[_slot] == _generation) ++_generations[_slot];
}

void Referable::Grow() {
    const std::uint32_t count = std::max(1024u, slotCount * 2);
    auto* generations = new std::uint32_t[count]();
    std::copy(_generations, _generations + slotCount, generations);
    std::fill(generations + slotCount, generations + count, 1u);
    if (_generations != _nobody) delete[] _generations;
    _generations = generations;
    // The first growth adds slots 1023 down to 1, so slot 1 is taken first.
    for (std::uint32_t slot = count - 1; slot >= slotCount; --slot) FreeSlots().push_back(slot);
    slotCount = count;
}
