#include "ui/screens/Screen_DarkenOverlay.h"

#include <fmt/format.h>
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"

REGISTER(Screen_DarkenOverlay)

void Screen_DarkenOverlay::OnCreate() {
    ScreenBase::OnCreate();
    _darkAlpha = _darkenImage->GetColour().a;
}

void Screen_DarkenOverlay::OnRegisterScreen() {
    ScreenBase::OnRegisterScreen();
    if (!*_instance) _instance = Ref<Screen_DarkenOverlay>(*this);
    _darkenRequests = std::make_unique<ScreenOverlayRequests>(*this, BooleanStateRequests::ERequestField::SOURCE);
}

void Screen_DarkenOverlay::RequestDarken(const Identity& requester, const Elements& ignoreElems) {
    const Ref<Screen_DarkenOverlay> overlay = _instance;
    if (!overlay) return;
    overlay->_darkenRequests->RequestState(true, requester, BooleanStateRequests::DEFAULT_PRIORITY, true);
    for (const Ref<SceneObject>& element : ignoreElems) {
        if (element) IgnoreUIElement(*element);
    }
}

void Screen_DarkenOverlay::RequestUndarken(const Identity& requester, const Elements& unignoreElems) {
    const Ref<Screen_DarkenOverlay> overlay = _instance;
    if (!overlay) return;
    for (const Ref<SceneObject>& element : unignoreElems) {
        if (element) UnignoreUIElement(*element);
    }
    overlay->_darkenRequests->RequestState(false, requester, BooleanStateRequests::DEFAULT_PRIORITY, true);
}

// ---- the fade

void Screen_DarkenOverlay::BeginAutoTweenIn() {
    _tweenState = ScreenTweenType::TweenIn;
    _darkenImage->SetColour(_darkenImage->GetColour().WithAlpha(0));
    Fade(0);
}

void Screen_DarkenOverlay::BeginAutoTweenOut() {
    _tweenState = ScreenTweenType::TweenOut;
    Fade(0);
}

void Screen_DarkenOverlay::ForceEndTween() { Fade(10000); }

void Screen_DarkenOverlay::OnUpdate() {
    ScreenBase::OnUpdate();
    Fade(Clock::UnscaledDelta());
}

void Screen_DarkenOverlay::Fade(float seconds) {
    if (_tweenState == ScreenTweenType::Idle) return;
    const bool isComing = _tweenState == ScreenTweenType::TweenIn;
    const Colour colour = _darkenImage->GetColour();
    float change = (isComing ? _darkAlpha : 0) - colour.a;
    if (_fadeTime > 0) {
        const float most = _darkAlpha / _fadeTime * seconds;
        change = glm::clamp(change, -most, most);
    }
    const float alpha = colour.a + change;
    _darkenImage->SetColour(colour.WithAlpha(alpha));
    if (isComing ? alpha >= _darkAlpha : alpha <= 0) _tweenState = ScreenTweenType::Idle;
}

// ---- what stays bright

void Screen_DarkenOverlay::IgnoreUIElement(SceneObject& element) {
    const std::uint64_t key = Ref<SceneObject>(element).Hash();
    if (_sIgnoredElementStates->contains(key)) {
        Log::Warning(fmt::format("{}Already ignored", LOG_TAG), element.Path());
        return;
    }
    IgnoredElementState state;
    Ref<Canvas> canvas = element.Get<Canvas>();
    if (canvas) {
        state = {true, canvas->IsSorting(), canvas->SortingLayer()};
    } else {
        canvas = element.Add<Canvas>();
    }
    canvas->SetSorting(true);
    canvas->SetSortingLayer(NO_DARKEN_LAYER_NAME);
    (*_sIgnoredElementStates)[key] = state;
}

void Screen_DarkenOverlay::UnignoreUIElement(SceneObject& element) {
    const auto found = _sIgnoredElementStates->find(Ref<SceneObject>(element).Hash());
    IgnoredElementState state;
    if (found != _sIgnoredElementStates->end()) {
        state = found->second;
        _sIgnoredElementStates->erase(found);
    }
    const Ref<Canvas> canvas = element.Get<Canvas>();
    if (!canvas) return;
    if (!state._hasCanvas) {
        SceneObject::Destroy(*canvas);
        return;
    }
    canvas->SetSorting(state._canvasOverrideSorting);
    canvas->SetSortingLayer(state._canvasSortingLayerName);
}
