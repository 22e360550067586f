#pragma once

#include <memory>
#include <string>

#include "platform/io/Http.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class OpenFile;
class VideoDecoder;
struct Picture;

/// Plays a video, always without sound, into a picture that a VideoImage shows. Switching it off stops it.
class VideoPlayer final : public Component {
public:
    VideoPlayer();
    ~VideoPlayer() override;

    /// With the reason. The player has stopped by then. Never raised inside a call.
    Event<VideoPlayer&, const std::string&> _OnError;

    /// The source and the looping count from the next Prepare. An address is never taken for a file, so it may come
    /// from outside; it must be a secure one, and is fetched whole before it plays.
    void SetUrl(std::string url);
    void SetFile(std::string file);
    void SetLooping(bool isLooping) { _isLooping = isLooping; }

    /// Begins anew, and goes as far as the first frame.
    void Prepare();
    bool IsPrepared() const { return _state == State::PREPARED; }
    /// From the moment it is prepared. At the end of a video that does not loop, the last frame stays.
    void Play();
    bool IsPlaying() const { return IsPrepared() && _isPlayWanted; }
    /// The picture stays as it is.
    void Stop();

    /// The present frame; none before the first, and after the release.
    const Picture* RenderTarget() const;
    void ReleaseRenderTarget();

protected:
    void OnUpdate() override;
    void OnDisable() override;

private:
    enum class State { STOPPED, ASKED, DOWNLOADING, DECODING_FIRST_FRAME, PREPARED };

    void OpenSource();
    void FinishDownload();
    void StartDecoder(const OpenFile& file);
    void ShowDueFrames();
    void Fail(std::string message);

    /// One of them is empty.
    std::string _url, _file;
    bool _isLooping = false;
    /// Of the render target, in pixels.
    int _width = 640, _height = 360;
    /// How long the decoder may keep a frame waiting.
    float _patienceSeconds = 10;

    State _state = State::STOPPED;
    bool _isPlayWanted = false;
    float _framesDue = 0;
    HttpRequest _download;
    std::unique_ptr<VideoDecoder> _decoder;
    const std::unique_ptr<Picture> _target;

    FIELDS(Component, _url, _file, _isLooping, _width, _height, _patienceSeconds)
};
