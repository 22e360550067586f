#pragma once

#include <memory>
#include <string>
#include <string_view>

struct Picture;

/// Between pictures and the bytes of their files, which may come from anywhere.
class PictureCodec {
public:
    /// In pixels. A small file can claim any size, and would fill the memory with it.
    static constexpr int LONGEST_SIDE = 4096;

    /// PNG or JPEG, whichever the bytes are. None for anything else, and for what is damaged, cut short or too large.
    static std::unique_ptr<Picture> Decode(std::string_view bytes);
    /// Empty when it fails.
    static std::string EncodePng(const Picture& picture);
    static std::string EncodeJpeg(const Picture& picture);
};
