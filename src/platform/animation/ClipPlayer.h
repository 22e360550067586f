#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "platform/animation/BoundClip.h"
#include "platform/object/SceneObject.h"

/// Plays clips by name on its object and all below it, one at a time, in scaled game time.
class ClipPlayer final : public Component {
public:
    /// The clip that was set for it.
    void Play();
    /// From the beginning, also when it plays already. Nothing plays on an inactive object, or when there is no such
    /// clip.
    void Play(std::string_view clip);
    /// Everything stays where it is.
    void Stop() { _isPlaying = false; }
    /// Puts everything to the beginning of the clip that was played last. If it plays, it goes on from there.
    void Rewind();
    /// Puts everything to one moment of a clip, without playing it.
    void Show(std::string_view clip, float seconds);

    /// From the call of Play to the clip's end. The last moment is shown, and all its events were called, by then.
    bool IsPlaying() const { return _isPlaying && Object().IsActiveInScene(); }
    bool IsPlaying(std::string_view clip) const { return IsPlaying() && _current->name == clip; }
    /// 0 when there is no such clip.
    float Length(std::string_view clip);
    /// Of the clip that was set for it.
    float Length();
    /// For this and every later time that it plays.
    void SetSpeed(std::string_view clip, float speed);

    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    template <class T>
    friend class StepList;
    struct Known {
        /// As it was asked for: perhaps with a folder.
        std::string name;
        BoundClip bound;
        float speed = 1;
    };
    Known* Find(std::string_view name);
    bool Step();

    Ref<Clip> _clip;
    bool _playsAtOnce = false;

    std::vector<std::unique_ptr<Known>> _known;
    Known* _current = nullptr;
    /// In the clip's own time, since it began; loops do not start it afresh.
    double _passed = 0;
    double _calledUpTo = 0;
    double _lastStep = 0;
    int _playNumber = 0;
    bool _isPlaying = false;
    bool _isListed = false;

    FIELDS(Component, _clip, _playsAtOnce)
};
