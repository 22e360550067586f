#pragma once

#include <chrono>
#include <cstddef>
#include <memory>
#include <string>

#include "platform/render/Display.h"

class ChildProcess;
class OpenFile;

/// Turns a video file into frames of one size, without its sound. The work is done by the program "ffmpeg" in a
/// process of its own, so whatever a file does to the decoder, the game only sees an error.
class VideoDecoder {
public:
    static constexpr int FRAMES_PER_SECOND = 30;

    struct Settings {
        /// Of the frames. The video keeps its shape, and what it leaves free is clear.
        int width = 0, height = 0;
        bool isLooping = false;
        /// A decoder that is asked for a frame for so long, in real time, and gives none has failed.
        double patienceSeconds = 10;
    };

    VideoDecoder(const OpenFile& file, const Settings& settings);
    ~VideoDecoder();

    /// Puts the next frame into the picture, if it is there by now or comes within that time.
    bool TakeFrame(Picture& picture, int waitMilliseconds = 0);
    /// No more frames will come.
    bool HasEnded() const { return !_process; }
    /// Why it ended early; empty while all is well.
    const std::string& Error() const { return _error; }

private:
    void CheckProcess();
    void End(std::string error);

    const Settings _settings;
    std::unique_ptr<ChildProcess> _process;
    Picture _next;
    std::size_t _bytesOfNext = 0;
    bool _hasGivenFrame = false;
    double _secondsWaited = 0;
    std::chrono::steady_clock::time_point _askedAt = std::chrono::steady_clock::now();
    std::string _error;
};
