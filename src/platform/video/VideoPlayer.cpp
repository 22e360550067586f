/*
 * Plays a video from a file or a web address into a picture that others can draw. Prepare and Play
 * only note what is wanted; OnUpdate then moves the state on, from opening or downloading the
 * source to decoding the first frame and showing those that are due. Both the end of the video and
 * a failure go through Stop, which drops download and decoder but keeps the last picture.
 */
#include "platform/video/VideoPlayer.h"

#include <algorithm>
#include <utility>

#include "platform/frame/Clock.h"
#include "platform/io/OpenFile.h"
#include "platform/object/Registration.h"
#include "platform/ui/paint/Painter.h"
#include "platform/video/VideoDecoder.h"

REGISTER(VideoPlayer)

namespace {
/// A video that falls further behind runs late, rather than holding up the game.
constexpr float MOST_FRAMES_DUE = 4;
constexpr int CATCH_UP_WAIT_MILLISECONDS = 2;
}  // namespace

VideoPlayer::VideoPlayer() : _target(std::make_unique<Picture>()) {}
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::SetUrl(std::string url) {
    _url = std::move(url);
    _file.clear();
}

void VideoPlayer::SetFile(std::string file) {
    _file = std::move(file);
    _url.clear();
}

void VideoPlayer::Prepare() {
    Stop();
    _state = State::ASKED;
}

void VideoPlayer::Play() {
    if (_state == State::STOPPED) Prepare();
    // Set after Prepare, whose call of Stop clears it.
    _isPlayWanted = true;
}

void VideoPlayer::Stop() {
    _state = State::STOPPED;
    _isPlayWanted = false;
    _framesDue = 0;
    _download = {};
    _decoder.reset();
}

const Picture* VideoPlayer::RenderTarget() const { return _target->pixels.empty() ? nullptr : _target.get(); }

// Empties the picture, so RenderTarget gives null until another frame arrives.
void VideoPlayer::ReleaseRenderTarget() { *_target = {}; }

void VideoPlayer::OnUpdate() {
    Component::OnUpdate();
    // The checks follow the order of the states, so a file can be opened and asked for its first
    // frame in one update.
    if (_state == State::ASKED) OpenSource();
    if (_state == State::DOWNLOADING && _download.IsDone()) FinishDownload();
    if (_state == State::DECODING_FIRST_FRAME && _decoder->TakeFrame(*_target)) _state = State::PREPARED;
    if (IsPlaying()) ShowDueFrames();
    if (!_decoder || !_decoder->HasEnded()) return;
    if (_decoder->Error().empty()) {
        Stop();
    } else {
        // Fail takes the message by value, as Stop destroys the decoder that owns it.
        Fail(_decoder->Error());
    }
}

void VideoPlayer::OnDisable() {
    Stop();
    Component::OnDisable();
}

void VideoPlayer::OpenSource() {
    if (_url.empty()) return StartDecoder(OpenFile::ForReading(_file));
    if (!Http::IsSecure(_url)) return Fail("The video's address is no secure web address");
    _download = HttpRequest::Get(_url);
    _download.RedirectOnlyToHttps();
    _state = State::DOWNLOADING;
}

void VideoPlayer::FinishDownload() {
    // Empties the member, so the downloaded body is not kept while the video plays.
    const HttpRequest download = std::exchange(_download, {});
    if (!download.Error().empty()) return Fail("The video cannot be fetched: " + download.Error());
    StartDecoder(OpenFile::InMemory(download.Body()));
}

void VideoPlayer::StartDecoder(const OpenFile& file) {
    if (!file) return Fail("The video's file cannot be opened");
    const auto fitted = [](int pixels) { return std::clamp(pixels, 1, Painter::LARGEST_LIVE_PICTURE); };
    _decoder = std::make_unique<VideoDecoder>(
        file, VideoDecoder::Settings{fitted(_width), fitted(_height), _isLooping, _patienceSeconds});
    _state = State::DECODING_FIRST_FRAME;
}

void VideoPlayer::ShowDueFrames() {
    // A tenth of a second makes 3 frames due; half a second would make 15, but counts as 4.
    // Fractions carry over to the next update.
    _framesDue = std::min(_framesDue + Clock::UnscaledDelta() * VideoDecoder::FRAMES_PER_SECOND, MOST_FRAMES_DUE);
    // The decoder works only one frame ahead, so each further one takes a moment.
    for (int wait = 0; _framesDue >= 1 && _decoder->TakeFrame(*_target, wait); wait = CATCH_UP_WAIT_MILLISECONDS) {
        --_framesDue;
    }
}

void VideoPlayer::Fail(std::string message) {
    Stop();
    _OnError.Raise(*this, message);
}
