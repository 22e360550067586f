/*
 * Paints a steaming cup over turning rays without any image assets, then encodes it as a JPEG, a
 * PNG and a looping MP4. Each pixel's colour comes from signed distances to simple shapes, painted
 * back to front. The still pictures use phase 0, while the video steps the phase through one loop
 * and pipes raw frames to ffmpeg. Each public getter encodes on its first call and returns the
 * same stored bytes afterwards.
 */
#include "tools/campaigns/CampaignArt.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include <fmt/format.h>

#include "platform/base/Colour.h"
#include "platform/io/ChildProcess.h"
#include "platform/render/Display.h"
#include "platform/render/PictureCodec.h"

namespace {
constexpr float FULL_TURN = 2 * std::numbers::pi_v<float>;
constexpr int LOGO_SIZE = 160, VIDEO_FRAMES = 15, RAYS = 12;
constexpr Colour HONEY = Colour::Hex(0xFFC53D), LIGHT_HONEY = Colour::Hex(0xFFDF85), MILK = Colour::Hex(0xFFFDF8),
                 OAT = Colour::Hex(0xEBD6B6), COFFEE = Colour::Hex(0x5A3423), TOMATO = Colour::Hex(0xE2503F);

// Shapes are distances, below 0 inside. The picture is 1 high, with 0 in its middle and y down.

float Ellipse(Vec2 at, Vec2 centre, Vec2 radii) { return (glm::length((at - centre) / radii) - 1) * radii.y; }

// Clamping y gives the nearest point on a vertical segment, so the result is a rounded stroke that
// the sine bends sideways.
float Steam(Vec2 at, float x, float phase) {
    const float sway = 0.014f * std::sin(at.y * 30 + phase * FULL_TURN + x * 20);
    return glm::length(Vec2(at.x - x - sway, at.y - std::clamp(at.y, -0.36f, -0.2f))) - 0.017f;
}

/// The phase goes from 0 to 1 in one loop.
Colour ColourAt(Vec2 at, float pixel, float phase) {
    Colour colour = HONEY;
    // The weight is 0.5 on an edge and reaches 1 half a pixel inside, which smooths outlines at
    // any size.
    const auto paint = [&](Colour with, float distance) { colour = Blend(colour, with, 0.5f - distance / pixel); };
    // Scaling by radius / RAYS turns the sine into an approximate distance. One loop moves the
    // rays by one period, 30 degrees, so the ends join.
    paint(LIGHT_HONEY, std::sin(std::atan2(at.y, at.x) * RAYS - phase * FULL_TURN) * glm::length(at) / RAYS);
    if (std::abs(at.x) > 0.45f) return colour;

    paint(OAT, Ellipse(at, {0, 0.305f}, {0.4f, 0.075f}));
    paint(MILK, Ellipse(at, {0, 0.28f}, {0.4f, 0.075f}));
    // Taking abs() of the distance turns the disc into a ring; the cup painted later hides its
    // inner side.
    paint(MILK, std::abs(Ellipse(at, {0.27f, 0.06f}, {0.085f, 0.085f})) - 0.026f);
    // max() intersects shapes, here keeping the ellipse's lower half.
    const float cup = std::max(Ellipse(at, {0, -0.07f}, {0.27f, 0.38f}), -0.07f - at.y);
    paint(OAT, cup - 0.004f);
    paint(MILK, cup);
    paint(TOMATO, std::max(cup, std::abs(at.y - 0.11f + at.x * at.x * 0.6f) - 0.035f));
    paint(MILK, Ellipse(at, {0, -0.07f}, {0.274f, 0.07f}));
    paint(COFFEE, Ellipse(at, {0, -0.067f}, {0.235f, 0.05f}));
    for (const float x : {-0.11f, 0.0f, 0.11f}) paint(MILK, Steam(at, x, phase));
    return colour;
}

Picture DrawCup(int width, int height, float phase = 0) {
    Picture picture{width, height, {}};
    const float pixel = 1 / static_cast<float>(height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // Dividing both axes by height keeps the cup's proportions at any aspect ratio.
            const Colour colour = ColourAt((Vec2(x, y) - Vec2(width, height) / 2.0f) * pixel, pixel, phase);
            for (const float part : {colour.r, colour.g, colour.b, 1.0f}) {
                picture.pixels.push_back(static_cast<std::uint8_t>(part * 255));
            }
        }
    }
    return picture;
}
}  // namespace

std::string CampaignArt::EncodeVideo(int width, int height) {
    std::string frames;
    for (int frame = 0; frame < VIDEO_FRAMES; ++frame) {
        // The phase stops at 14/15, because 1 would repeat the first frame.
        const Picture picture = DrawCup(width, height, static_cast<float>(frame) / VIDEO_FRAMES);
        frames.append(picture.pixels.begin(), picture.pixels.end());
    }
    // clang-format off
    const auto encoder = ChildProcess::Start(
        {"ffmpeg", "-f", "rawvideo", "-pixel_format", "rgba", "-framerate", std::to_string(VIDEO_FRAMES),
         "-video_size", fmt::format("{}x{}", width, height), "-i", "pipe:0",
         "-c:v", "mpeg4", "-q:v", "2", "-movflags", "frag_keyframe+empty_moov", "-f", "mp4", "pipe:1"},
        OpenFile::InMemory(frames));
    // clang-format on
    if (!encoder) return {};
    std::string video;
    for (std::uint8_t block[1 << 16]; !encoder->HasEnded();) video.append(block, block + encoder->Read(block, 100));
    // A failed encode discards any partial output.
    return encoder->HasFailed() ? "" : video;
}

const std::string& CampaignArt::Jpeg() {
    static const std::string BYTES = PictureCodec::EncodeJpeg(DrawCup(WIDTH, HEIGHT));
    return BYTES;
}

const std::string& CampaignArt::LogoPng() {
    static const std::string BYTES = PictureCodec::EncodePng(DrawCup(LOGO_SIZE, LOGO_SIZE));
    return BYTES;
}

const std::string& CampaignArt::Video() {
    static const std::string BYTES = EncodeVideo(WIDTH, HEIGHT);
    return BYTES;
}
