#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "platform/io/Files.h"
#include "platform/render/Model.h"

namespace render {

/// Built models as files.
class MeshCache {
public:
    /// None when the file is missing, damaged, or made from something else than the key stands for.
    static std::optional<Model> Read(const Files::Path& file, std::uint64_t key);
    /// Whether it was made from what the key stands for, and is as long as it should be. Damage inside shows in Read.
    static bool IsFresh(const Files::Path& file, std::uint64_t key);
    /// False when it could not be written, which only costs time at the next start.
    static bool Write(const Files::Path& file, std::uint64_t key, const Model& model);

    static std::uint64_t Hash(std::string_view bytes, std::uint64_t seed = 0);
};

}  // namespace render
