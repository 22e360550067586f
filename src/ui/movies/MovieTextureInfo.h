#pragma once

#include "platform/base/Maths.h"
#include "platform/object/Callback.h"
#include "platform/object/Ref.h"
#include "platform/ui/Sprite.h"

class SceneObject;

/// The record of a movie on a texture. Its playback is empty on purpose: videos are played by VideoPlayer.
class MovieTextureInfo {
public:
    using ReturnFunction = Callback<>;

    /// In seconds.
    float duration = 0;
    float currentMovieTime = 0;
    /// A share of the whole movie; -1 for nowhere.
    float stopTimeindex = -1;
    Callback<> _playMusicCallback;
    int frames = 0;
    Vec2 offset{0};
    Vec2 frameSize{0};
    Sprite staticMask;
    ReturnFunction onMovieComplete;
    Ref<SceneObject> cameraObject;
    Ref<SceneObject> moviePlane;
    bool isPlaying = false;

    float progressDecimal() const { return currentMovieTime / duration; }
    bool IsPlaying() const { return isPlaying; }
    void goToAndStop(int frame) { stopTimeindex = static_cast<float>(frame) / static_cast<float>(frames); }
    void goToAndStop(float timeIndex) { stopTimeindex = timeIndex; }

    void playMovie(const ReturnFunction& /*onComplete*/ = {}, int /*frameDelay*/ = 0) {}
    void playMovie(int /*frameDelay*/) {}
    void stopMovie() {}
    void pauseMovie() {}
    void update() {}
    void onGUI() {}
};
