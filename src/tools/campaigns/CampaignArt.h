#pragma once

#include <string>

/// The files of the test campaign, drawn when first asked for: a steaming cup in front of turning rays.
class CampaignArt {
public:
    static constexpr int WIDTH = 640, HEIGHT = 360;

    static const std::string& Jpeg();
    static const std::string& LogoPng();
    /// One second that loops without a seam, as MP4. Empty without the program ffmpeg.
    static const std::string& Video();
    /// The same in another size, made anew with every call.
    static std::string EncodeVideo(int width, int height);
};
