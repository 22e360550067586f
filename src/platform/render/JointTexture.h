#pragma once

#include <epoxy/gl.h>

#include <cstdint>
#include <span>
#include <vector>

#include "platform/base/LoadedAssets.h"
#include "platform/render/Figure.h"

namespace render {

/// The joints of all figures in the world, a row for each figure, where the drawing programs can read them.
class JointTexture {
public:
    ~JointTexture();

    std::uint32_t TakeRow();
    void GiveBack(std::uint32_t row) { _free.push_back(row); }
    void Write(std::uint32_t row, std::span<const Mat4> joints);
    /// Sends what has changed, and binds it to texture unit 1.
    void Use();

private:
    static constexpr std::size_t WIDTH = Figure::MAX_JOINTS * 3;

    std::vector<Vec4> _texels;
    std::vector<std::uint32_t> _free;
    GLuint _texture = 0;
    LoadedAssets::Entry _listed;
    /// Rows on the graphics card.
    std::size_t _height = 0;
    std::size_t _firstChanged = 0, _endOfChanged = 0;
};

}  // namespace render
