/*
 * Keeps three texels per joint in memory, one row per figure, and copies them to a float texture
 * when it is used. Rows are taken, written and given back by number; a range of changed rows
 * gathers between uses.
 */
#include "platform/render/JointTexture.h"

#include <algorithm>

namespace render {

JointTexture::~JointTexture() { glDeleteTextures(1, &_texture); }

std::uint32_t JointTexture::TakeRow() {
    if (_free.empty()) {
        // Doubles the rows, from at least 64: 64, 128, 256.
        const std::size_t rows = _texels.size() / WIDTH, more = std::max<std::size_t>(rows, 64);
        _texels.resize((rows + more) * WIDTH);
        // Pushed backwards, so that the lowest new row is taken first.
        for (std::size_t i = more; i-- > 0;) _free.push_back(static_cast<std::uint32_t>(rows + i));
    }
    const std::uint32_t row = _free.back();
    _free.pop_back();
    return row;
}

void JointTexture::Write(std::uint32_t row, std::span<const Mat4> joints) {
    Vec4* texel = &_texels[row * WIDTH];
    // More joints than a row holds would run into the next figure's row.
    for (const Mat4& m : joints.first(std::min<std::size_t>(joints.size(), Figure::MAX_JOINTS))) {
        for (int i = 0; i < 3; ++i) *texel++ = {m[0][i], m[1][i], m[2][i], m[3][i]};
    }
    // Equal ends mean that nothing waits to be sent. Writing row 7 and then 3 gives the range 3 to
    // 8, and the rows between are sent along.
    const bool isFirst = _firstChanged == _endOfChanged;
    _firstChanged = isFirst ? row : std::min<std::size_t>(_firstChanged, row);
    _endOfChanged = isFirst ? row + 1 : std::max<std::size_t>(_endOfChanged, row + 1);
}

void JointTexture::Use() {
    glActiveTexture(GL_TEXTURE1);
    const std::size_t rows = _texels.size() / WIDTH;
    // Storage made by glTexStorage2D cannot grow, so a new texture replaces it and every row
    // counts as changed.
    if (_height != rows) {
        glDeleteTextures(1, &_texture);
        glGenTextures(1, &_texture);
        glBindTexture(GL_TEXTURE_2D, _texture);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA32F, WIDTH, static_cast<GLsizei>(rows));
        _listed = LoadedAssets::Add(LoadedAssets::Texture{"joints",
                                                          static_cast<long long>(_texels.size() * sizeof(_texels[0])),
                                                          "2D", "RGBA32F", WIDTH, static_cast<int>(rows)});
        for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
        _height = rows;
        _firstChanged = 0;
        _endOfChanged = rows;
    }
    glBindTexture(GL_TEXTURE_2D, _texture);
    if (_firstChanged != _endOfChanged) {
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, static_cast<GLint>(_firstChanged), WIDTH,
                        static_cast<GLsizei>(_endOfChanged - _firstChanged), GL_RGBA, GL_FLOAT,
                        &_texels[_firstChanged * WIDTH]);
        _firstChanged = _endOfChanged = 0;
    }
    glActiveTexture(GL_TEXTURE0);
}

}  // namespace render
