#include "platform/animation/ClipPlayer.h"

#include <algorithm>
#include <utility>

#include "platform/animation/StepList.h"
#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"

REGISTER(ClipPlayer)

namespace {
PerRun<StepList<ClipPlayer>> moving;
const FrameStep step(App::Phase::ANIMATION, [] { moving->Run(); });
}  // namespace

ClipPlayer::Known* ClipPlayer::Find(std::string_view name) {
    for (const auto& known : _known) {
        if (known->name == name) return known.get();
    }
    const Ref<Clip> clip = _clip && _clip->Name() == name ? _clip : Resources::Asset<Clip>(name);
    if (!clip) {
        Log::Error("There is no clip " + std::string(name), Description());
        return nullptr;
    }
    _known.push_back(std::make_unique<Known>(std::string(name), BoundClip(*clip, Object())));
    return _known.back().get();
}

void ClipPlayer::Play() {
    if (_clip) Play(_clip->Name());
}

void ClipPlayer::Play(std::string_view clip) {
    _isPlaying = false;
    if (!IsEnabled() || !Object().IsActiveInScene()) return;
    _current = Find(clip);
    if (!_current) return;
    _isPlaying = true;
    Rewind();
    moving->Add(*this);
}

void ClipPlayer::Rewind() {
    if (!_current) return;
    ++_playNumber;
    _passed = 0;
    _calledUpTo = -1;
    _lastStep = Clock::Time();
    _current->bound.Show(0);
}

void ClipPlayer::Show(std::string_view clip, float seconds) {
    if (const Known* known = Find(clip)) known->bound.Show(seconds);
}

float ClipPlayer::Length(std::string_view clip) {
    const Known* known = Find(clip);
    return known ? known->bound.GetClip().length : 0;
}

float ClipPlayer::Length() { return _clip ? Length(_clip->Name()) : 0; }

void ClipPlayer::SetSpeed(std::string_view clip, float speed) {
    if (Known* known = Find(clip)) known->speed = std::max(speed, 0.0f);
}

void ClipPlayer::OnEnable() {
    if (_playsAtOnce && !_isPlaying) Play();
}

bool ClipPlayer::Step() {
    if (!_isPlaying) return false;
    const BoundClip& bound = _current->bound;
    const Clip& clip = bound.GetClip();
    const double now = Clock::Time();
    _passed += (now - _lastStep) * _current->speed;
    _lastStep = now;
    const bool isAtEnd = !clip.loop && _passed >= clip.length - 1e-6;
    if (isAtEnd) _passed = clip.length;
    bound.Show(clip.TimeAt(_passed));
    const int number = _playNumber;
    const auto goesOn = [&] { return _isPlaying && _playNumber == number; };
    if (bound.CallEvents(std::exchange(_calledUpTo, _passed), _passed, goesOn) && isAtEnd) _isPlaying = false;
    return _isPlaying;
}
