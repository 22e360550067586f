#include "platform/video/VideoDecoder.h"

#include <algorithm>
#include <span>
#include <utility>
#include <vector>

#include <fmt/format.h>

#include "platform/io/ChildProcess.h"

namespace {
constexpr std::size_t DECODER_MEMORY_BYTES = std::size_t{1} << 30;
constexpr int MOST_VIDEO_PIXELS = 4096 * 2304;
/// Time in which nobody asks for frames, as while the app is away, hardly counts as waiting.
constexpr double LONGEST_COUNTED_WAIT = 0.25;
constexpr int REST_OF_FRAME_WAIT_MILLISECONDS = 2;

/// Nothing from outside is among these: the file comes as the standard input. Only formats that hold the video
/// themselves are read, since playlists could name any other file or address.
std::vector<std::string> DecoderArguments(const VideoDecoder::Settings& settings) {
    const std::string filters = fmt::format(
        "fps={0},scale={1}:{2}:force_original_aspect_ratio=decrease,format=rgb24,format=rgba,pad={1}:{2}:-1:-1:black@0",
        VideoDecoder::FRAMES_PER_SECOND, settings.width, settings.height);
    // clang-format off
    return {"ffmpeg", "-nostdin",
            "-protocol_whitelist", "file",
            "-format_whitelist", "mov,matroska",
            "-max_pixels", std::to_string(MOST_VIDEO_PIXELS),
            "-threads", "2",
            "-filter_threads", "1",
            "-stream_loop", settings.isLooping ? "-1" : "0",
            "-i", "file:/dev/stdin",
            "-map", "0:v:0",
            "-vf", filters,
            "-threads", "1",
            "-f", "rawvideo", "pipe:1"};
    // clang-format on
}
}  // namespace

VideoDecoder::VideoDecoder(const OpenFile& file, const Settings& settings)
    : _settings(settings), _process(ChildProcess::Start(DecoderArguments(settings), file)) {
    if (_process) {
        _process->LimitMemory(DECODER_MEMORY_BYTES);
    } else {
        End("Videos need the program ffmpeg, which cannot be started");
    }
}

VideoDecoder::~VideoDecoder() = default;

bool VideoDecoder::TakeFrame(Picture& picture, int waitMilliseconds) {
    if (!_process) return false;
    _next.width = _settings.width;
    _next.height = _settings.height;
    _next.pixels.resize(static_cast<std::size_t>(_next.width * _next.height) * 4);
    while (const std::size_t count = _process->Read(std::span(_next.pixels).subspan(_bytesOfNext), waitMilliseconds)) {
        _bytesOfNext += count;
        // A frame may be larger than the pipe; its rest follows at once.
        waitMilliseconds = std::max(waitMilliseconds, REST_OF_FRAME_WAIT_MILLISECONDS);
    }
    if (_bytesOfNext < _next.pixels.size()) {
        CheckProcess();
        return false;
    }
    std::swap(picture, _next);
    _bytesOfNext = 0;
    _secondsWaited = 0;
    _hasGivenFrame = true;
    return true;
}

void VideoDecoder::CheckProcess() {
    const auto now = std::chrono::steady_clock::now();
    const std::chrono::duration<double> sinceAsked = now - std::exchange(_askedAt, now);
    _secondsWaited += std::min(sinceAsked.count(), LONGEST_COUNTED_WAIT);
    if (_process->HasEnded()) {
        End(_process->HasFailed() || !_hasGivenFrame ? "The video cannot be decoded" : "");
    } else if (_secondsWaited > _settings.patienceSeconds) {
        End("The video's decoder does not answer");
    }
}

void VideoDecoder::End(std::string error) {
    _process.reset();
    _error = std::move(error);
}
