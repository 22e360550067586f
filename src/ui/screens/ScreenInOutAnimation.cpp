#include "ui/screens/ScreenInOutAnimation.h"

#include "platform/object/Registration.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"

REGISTER(ScreenInOutAnimation)

void ScreenInOutAnimation::AnimateIn(Callback<> onComplete) {
    if (_canvasGroup) _canvasGroup->SetAlpha(0);
    if (_backgroundImage) _backgroundImage->SetColour({0, 0, 0, 0});
    Play(1, 0.5f, std::move(onComplete));
}

void ScreenInOutAnimation::AnimateOut(Callback<> onComplete) { Play(0, 0, std::move(onComplete)); }

void ScreenInOutAnimation::Play(float panelAlpha, float backgroundAlpha, Callback<> onComplete) {
    Sequence fades;
    if (_canvasGroup)
        fades.Join(Tween::To<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(*_canvasGroup, panelAlpha, _duration));
    if (_backgroundImage) {
        fades.Join(Tween::To<&Image::GetColour, &Image::SetColour>(*_backgroundImage, Colour{0, 0, 0, backgroundAlpha},
                                                                   _duration)
                       .Only(Axis::ALPHA));
    }
    fades.Unscaled().IgnoreKillAll().OnComplete(std::move(onComplete));
}
