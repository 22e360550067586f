/*
 * Reads and writes PNG pictures through libpng's simplified interface and scales them. Pixels are
 * held as four bytes each, row after row without gaps, which the code for files and for scaling
 * both rely on. Scaled works in two passes, across and then along, each with a table of weights
 * that a Resampler prepares once per direction.
 */
#include <png.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>

#include "platform/base/Log.h"
#include "platform/io/Files.h"
#include "platform/render/Display.h"

namespace {
/// Bigger ones are a mistake, or meant to fill the memory.
constexpr png_uint_32 MAX_SIZE = 8192;

/// Shrinks or enlarges along one direction with a smooth filter; a pixel has four parts.
struct Resampler {
    // The source pixels that make up one target pixel: values[0] belongs to pixel first, the next
    // to first + 1, and so on. Together they come to 1.
    struct Weights {
        int first;
        std::vector<float> values;
    };
    std::vector<Weights> all;

    Resampler(int from, int to) {
        const float scale = static_cast<float>(from) / static_cast<float>(to);
        // When shrinking, the filter widens with the scale so that no source pixel is skipped;
        // when enlarging it stays at 1.
        const float reach = std::max(1.0f, scale);
        all.reserve(static_cast<std::size_t>(to));
        for (int i = 0; i < to; ++i) {
            // Pixels are measured at their middles. From 4 to 2 the scale is 2, so target 0 has
            // its centre at 0.5, between source pixels 0 and 1, and the filter spans -3 to 4.
            const float centre = (static_cast<float>(i) + 0.5f) * scale - 0.5f;
            const int first = static_cast<int>(std::ceil(centre - 2 * reach));
            const int last = static_cast<int>(std::floor(centre + 2 * reach));
            Weights weights{std::clamp(first, 0, from - 1), {}};
            weights.values.resize(static_cast<std::size_t>(std::clamp(last, 0, from - 1) - weights.first + 1));
            float sum = 0;
            for (int at = first; at <= last; ++at) {
                const float x = std::abs((static_cast<float>(at) - centre) / reach);
                // A cubic curve: 1 at the centre, 0 at distances 1 and 2, and slightly negative
                // between those, which sharpens.
                const float weight = x < 1   ? (1.5f * x - 2.5f) * x * x + 1
                                     : x < 2 ? ((-0.5f * x + 2.5f) * x - 4) * x + 2
                                             : 0;
                // What falls outside the picture counts towards its edge pixel; in the example
                // above -3 to 0 all add to pixel 0.
                weights.values[static_cast<std::size_t>(std::clamp(at, 0, from - 1) - weights.first)] += weight;
                sum += weight;
            }
            // Without this, even areas would come out lighter or darker, as the sampled weights
            // need not add up to 1.
            for (float& value : weights.values) value /= sum;
            all.push_back(std::move(weights));
        }
    }
};
}  // namespace

// The zeros after the file name and the pixels mean no conversion to 8 bits and rows without
// padding.
bool Picture::WritePng(const std::string& file) const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = PNG_FORMAT_RGBA;
    if (png_image_write_to_file(&image, file.c_str(), 0, pixels.data(), 0, nullptr)) return true;
    Log::Error(std::string("Cannot write the picture: ") + image.message, file);
    return false;
}

std::unique_ptr<Picture> Picture::ReadPng(const std::string& file) {
    const auto bytes = Files::Read(file);
    return bytes ? FromPng(*bytes) : nullptr;
}

// Null for anything that is no readable PNG or is too large. The size is known from the header, so
// it is checked before any memory is taken for pixels; at the limit that is 8192 * 8192 * 4 bytes,
// or 256 MiB.
std::unique_ptr<Picture> Picture::FromPng(std::string_view bytes) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return nullptr;
    if (image.width > MAX_SIZE || image.height > MAX_SIZE) {
        // Needed only on this way out: libpng frees its own state when a read fails or finishes.
        png_image_free(&image);
        return nullptr;
    }
    // Must be set before PNG_IMAGE_SIZE, which depends on it; libpng converts grey or palette
    // pictures to it.
    image.format = PNG_FORMAT_RGBA;
    auto picture = std::make_unique<Picture>();
    picture->width = static_cast<int>(image.width);
    picture->height = static_cast<int>(image.height);
    picture->pixels.resize(PNG_IMAGE_SIZE(image));
    if (!png_image_finish_read(&image, nullptr, picture->pixels.data(), 0, nullptr)) return nullptr;
    return picture;
}

Picture Picture::Scaled(int toWidth, int toHeight) const {
    Picture scaled{toWidth, toHeight, {}};
    // Rows first, then columns.
    std::vector<std::array<float, 4>> rows(static_cast<std::size_t>(toWidth) * static_cast<std::size_t>(height));
    // The first pass changes only the width, so its result has the new width and the old height.
    // It stays in floats, since values below 0 or above 255 may still even out in the second pass.
    const Resampler across(width, toWidth), along(height, toHeight);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < toWidth; ++x) {
            const auto& weights = across.all[static_cast<std::size_t>(x)];
            auto& sum =
                rows[static_cast<std::size_t>(y) * static_cast<std::size_t>(toWidth) + static_cast<std::size_t>(x)];
            const std::uint8_t* pixel = &pixels[(static_cast<std::size_t>(y) * static_cast<std::size_t>(width) +
                                                 static_cast<std::size_t>(weights.first)) *
                                                4];
            for (const float weight : weights.values) {
                for (std::size_t part = 0; part < 4; ++part) sum[part] += weight * pixel[part];
                pixel += 4;
            }
        }
    }
    scaled.pixels.resize(static_cast<std::size_t>(toWidth) * static_cast<std::size_t>(toHeight) * 4);
    std::uint8_t* pixel = scaled.pixels.data();
    for (int y = 0; y < toHeight; ++y) {
        const auto& weights = along.all[static_cast<std::size_t>(y)];
        for (int x = 0; x < toWidth; ++x, pixel += 4) {
            std::array<float, 4> sum{};
            const auto* from = &rows[static_cast<std::size_t>(weights.first) * static_cast<std::size_t>(toWidth) +
                                     static_cast<std::size_t>(x)];
            for (const float weight : weights.values) {
                for (std::size_t part = 0; part < 4; ++part) sum[part] += weight * (*from)[part];
                // One step down in the same column, as a row is toWidth entries long.
                from += toWidth;
            }
            // No part may outshine its alpha after sharpening.
            const float alpha = std::clamp(sum[3] + 0.5f, 0.0f, 255.0f);
            // The half rounds, as the cast cuts off: 99.6 becomes 100.1 and then 100. Colours are
            // capped by alpha, so a colour of 200 with an alpha near 128 comes out as 128.
            for (std::size_t part = 0; part < 3; ++part)
                pixel[part] = static_cast<std::uint8_t>(std::clamp(sum[part] + 0.5f, 0.0f, alpha));
            pixel[3] = static_cast<std::uint8_t>(alpha);
        }
    }
    return scaled;
}
