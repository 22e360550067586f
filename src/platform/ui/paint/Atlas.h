#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "platform/base/LoadedAssets.h"

/// Many small pictures in one texture of several layers. It grows; once it is as large as it may be, the layer that
/// was not used for longest is emptied.
class Atlas {
public:
    enum class Format { COVERAGE, COLOUR };
    /// A picture with an empty pixel on each side.
    struct Place {
        std::uint16_t x = 0, y = 0, width = 0, height = 0;
        /// From the pen to the top left corner; the second grows upwards. For glyphs.
        std::int16_t left = 0, top = 0;
        std::uint8_t layer = 0;
    };

    Atlas(Format format, int size, int mostLayers);
    ~Atlas();
    Atlas(const Atlas&) = delete;
    Atlas& operator=(const Atlas&) = delete;

    /// Takes the picture in, or only keeps the room when there are no pixels. Nothing when every layer is in use in
    /// this frame: draw what waits, call ReleaseAll, and ask again. The sizes are without the empty border.
    std::optional<Place> Add(int width, int height, const std::uint8_t* pixels);
    /// Other pixels, as many as before, for a place that is still there.
    void Replace(const Place& place, const std::uint8_t* pixels);
    bool CanHold(int width, int height) const { return width + 2 <= _size && height + 2 <= _size; }

    /// These layers (one bit each) are needed until the frame ends.
    void Use(std::uint32_t layers) { _inUse |= layers; }
    void NextFrame();
    void ReleaseAll() { _inUse = 0; }

    /// Changes whenever a layer was emptied; places kept from before may be gone then.
    std::uint32_t Version() const { return _version; }
    /// Whether the layer was emptied after the given version.
    bool IsGone(int layer, std::uint32_t version) const {
        return _layers[static_cast<std::size_t>(layer)].emptied > version;
    }

    unsigned Texture() const { return _texture; }
    int Size() const { return _size; }
    int LayerCount() const { return static_cast<int>(_layers.size()); }

private:
    struct Shelf {
        int y, height, x;
    };
    struct Layer {
        std::vector<Shelf> shelves;
        int bottom = 0;
        std::uint32_t lastUse = 0, emptied = 0;
    };

    void Resize(int layers);
    static bool Find(Layer& layer, int size, int width, int height, Place& place);

    Format _format;
    int _size, _mostLayers;
    unsigned _texture = 0;
    LoadedAssets::Entry _listed;
    std::vector<Layer> _layers;
    std::uint32_t _inUse = 0, _frame = 1, _version = 1;
    std::vector<std::uint8_t> _framed;
};
