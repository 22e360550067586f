/*
 * Stuffs a tiny PNG with notes that unpack to a thousand times their size, and checks that
 * decoding still yields the picture without the memory for them.
 */
#include "platform/render/PictureCodec.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <zlib.h>
#undef FAR  // would spoil the files compiled with this one

#include <string>

#include "platform/render/Display.h"

namespace {
// The signature takes 8 bytes and the first chunk 25; the notes go right behind them.
constexpr int HEADER_BYTES = 33;

std::string BigEndian(unsigned long number) {
    std::string bytes;
    for (int shift = 24; shift >= 0; shift -= 8) bytes += static_cast<char>(number >> shift & 0xFF);
    return bytes;
}

/// Seven million letters in seven thousand bytes, as a part of a PNG file.
std::string PackedNote() {
    const std::string letters(7'000'000, 'a');
    const auto* source = reinterpret_cast<const Bytef*>(letters.data());
    std::string packed(compressBound(letters.size()), 0);
    uLongf size = packed.size();
    compress(reinterpret_cast<Bytef*>(packed.data()), &size, source, letters.size());
    // The explicit length keeps the two zero bytes, which would otherwise end the text.
    const std::string start("zTXtNote\0\0", 10), chunk = start + packed.substr(0, size);
    const uLong sum = crc32(0, reinterpret_cast<const Bytef*>(chunk.data()), static_cast<uInt>(chunk.size()));
    // A chunk's length leaves out its four letters of type, while the checksum covers them.
    return BigEndian(chunk.size() - 4) + chunk + BigEndian(sum);
}

long MostMegabytesSoFar() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024;
}
}  // namespace

TEST(PictureCodecTest, PackedNotesBesideAPictureFillNoMemory) {
    std::string png = PictureCodec::EncodePng({1, 1, {255, 0, 0, 255}});
    const std::string note = PackedNote();
    for (int i = 0; i < 60; ++i) png.insert(HEADER_BYTES, note);
    // This peak never falls, so it is read after the letters were made. Unpacking all sixty notes
    // would add about 420 megabytes.
    const long before = MostMegabytesSoFar();
    const auto picture = PictureCodec::Decode(png);
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->pixels[0], 255);
    EXPECT_LT(MostMegabytesSoFar() - before, 60);
}
