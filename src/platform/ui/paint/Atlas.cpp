/*
 * Packs small pictures into the layers of one OpenGL array texture, each layer cut into shelves
 * that fill from left to right and are stacked along y. Add first tries the layers there are, then
 * has Resize make more, and last empties a layer that this frame does not use; Replace uploads the
 * pixels. The bits of _inUse tie this to the frame: those set by Add and Use protect a layer until
 * NextFrame or ReleaseAll clears them. Construction, destruction, Add and Replace need a current
 * OpenGL context.
 */
#include "platform/ui/paint/Atlas.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstring>

// At most 32 layers, because _inUse holds one bit for each.
Atlas::Atlas(Format format, int size, int mostLayers)
    : _format(format), _size(size), _mostLayers(std::min(mostLayers, 32)) {
    Resize(1);
}

Atlas::~Atlas() { glDeleteTextures(1, &_texture); }

void Atlas::Resize(int layers) {
    unsigned texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, _format == Format::COLOUR ? GL_RGBA8 : GL_R8, _size, _size, layers);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    // Texture storage made by glTexStorage3D cannot grow, so the old layers are copied into the
    // new texture through a framebuffer. LayerCount() is still the old count here, as _layers is
    // resized only at the end. The caller's read framebuffer is bound again afterwards.
    if (_texture) {
        GLint reading = 0;
        glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &reading);
        unsigned source = 0;
        glGenFramebuffers(1, &source);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
        for (int layer = 0; layer < LayerCount(); ++layer) {
            glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, _texture, 0, layer);
            glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, _size, _size);
        }
        glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<unsigned>(reading));
        glDeleteFramebuffers(1, &source);
        glDeleteTextures(1, &_texture);
    }
    _texture = texture;
    const bool isColour = _format == Format::COLOUR;
    _listed = LoadedAssets::Add(LoadedAssets::Texture{"atlas", (isColour ? 4LL : 1LL) * _size * _size * layers,
                                                      "2D array", isColour ? "RGBA8" : "R8", _size, _size});
    _layers.resize(static_cast<std::size_t>(layers));
}

void Atlas::NextFrame() {
    ++_frame;
    _inUse = 0;
}

bool Atlas::Find(Layer& layer, int size, int width, int height, Place& place) {
    Shelf* best = nullptr;
    for (Shelf& shelf : layer.shelves) {
        const bool fits = shelf.height >= height && shelf.x + width <= size;
        // A low picture on a high shelf wastes room, unless there is no other.
        if (fits && (!best || shelf.height < best->height)) best = &shelf;
    }
    const bool hasRoomBelow = layer.bottom + height <= size;
    // A new shelf is opened when the picture would fill less than three quarters of the best one's
    // height. On a shelf of 32, a height of 20 opens a new one (80 < 96), while 24 stays (96 < 96
    // is false). Without room below, the high shelf is taken after all.
    if (hasRoomBelow && (!best || height * 4 < best->height * 3)) {
        layer.shelves.push_back({layer.bottom, height, 0});
        layer.bottom += height;
        best = &layer.shelves.back();
    }
    if (!best) return false;
    place.x = static_cast<std::uint16_t>(best->x);
    place.y = static_cast<std::uint16_t>(best->y);
    best->x += width;
    return true;
}

std::optional<Atlas::Place> Atlas::Add(int width, int height, const std::uint8_t* pixels) {
    Place place;
    place.width = static_cast<std::uint16_t>(width + 2);
    place.height = static_cast<std::uint16_t>(height + 2);
    const auto findIn = [&](std::size_t layer) {
        if (!Find(_layers[layer], _size, place.width, place.height, place)) return false;
        place.layer = static_cast<std::uint8_t>(layer);
        return true;
    };
    for (std::size_t i = 0; i < _layers.size(); ++i) {
        if (_inUse & (1u << i)) _layers[i].lastUse = _frame;
    }
    bool isFound = false;
    for (std::size_t i = _layers.size(); i-- > 0 && !isFound;) isFound = findIn(i);
    if (!isFound && LayerCount() < _mostLayers) {
        const std::size_t first = _layers.size();
        // Doubling keeps the costly copies few: 1, 2, 4 layers and so on up to the limit. The
        // first new layer has the old count as its index and is still empty.
        Resize(std::min(_mostLayers, LayerCount() * 2));
        isFound = findIn(first);
    }
    if (!isFound) {
        std::size_t oldest = _layers.size();
        for (std::size_t i = 0; i < _layers.size(); ++i) {
            if (_inUse & (1u << i)) continue;
            if (oldest == _layers.size() || _layers[i].lastUse < _layers[oldest].lastUse) oldest = i;
        }
        if (oldest == _layers.size()) return std::nullopt;
        // This forgets the shelves and marks the layer with a new version. If the version was 5,
        // emptied becomes 6, so IsGone is true for places kept with 5 and false for those taken
        // from now on.
        _layers[oldest] = {.emptied = ++_version};
        if (!findIn(oldest)) return std::nullopt;
    }
    _inUse |= 1u << place.layer;

    if (pixels) Replace(place, pixels);
    return place;
}

void Atlas::Replace(const Place& place, const std::uint8_t* pixels) {
    const int width = place.width - 2, height = place.height - 2;
    const std::size_t bytes = _format == Format::COLOUR ? 4 : 1;
    // The border is uploaded as zeros with the picture, so linear filtering at its edge does not
    // pick up a neighbour or what lay there before. A colour picture 10 wide has lines of 48
    // bytes, and its first pixel goes to byte 48 + 4 = 52.
    const std::size_t line = place.width * bytes;
    _framed.assign(line * place.height, 0);
    for (int y = 0; y < height; ++y) {
        std::memcpy(&_framed[line * static_cast<std::size_t>(y + 1) + bytes],
                    pixels + static_cast<std::size_t>(y) * static_cast<std::size_t>(width) * bytes,
                    static_cast<std::size_t>(width) * bytes);
    }
    glBindTexture(GL_TEXTURE_2D_ARRAY, _texture);
    // Lines follow each other without padding, and one-byte pixels rarely make a multiple of the
    // default alignment of 4.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, place.x, place.y, place.layer, place.width, place.height, 1,
                    _format == Format::COLOUR ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE, _framed.data());
}
