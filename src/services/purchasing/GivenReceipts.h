#pragma once

#include <string_view>

namespace TovixEngine::Purchasing {

/// The latest purchases whose goods the player has got. The store delivers one again when it did not hear in time that
/// it was saved; this is how the game knows not to give it twice.
class GivenReceipts {
public:
    static bool Contains(std::string_view receipt);
    /// Call it right before the save that holds the goods: both must reach the disk in the same flush.
    static void Add(std::string_view receipt);
};

}  // namespace TovixEngine::Purchasing
