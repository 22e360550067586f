#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/jobs/Identity.h"
#include "ui/screens/IScreenTweener.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenOverlayRequests.h"

class Image;

/// Darkens the screen for as long as anybody asks for it. What must stay bright is lifted above it, and can still be
/// pressed.
class Screen_DarkenOverlay final : public ScreenBase, public IScreenTweener {
public:
    using Elements = std::vector<Ref<SceneObject>>;

    static void RequestDarken(const Identity& requester, const Elements& ignoreElems = {});
    static void RequestUndarken(const Identity& requester, const Elements& unignoreElems = {});
    static void IgnoreUIElement(SceneObject& element);
    static void UnignoreUIElement(SceneObject& element);

    bool _pIsAutoTweenIn() const override { return true; }
    bool _pIsAutoTweenOut() const override { return true; }
    float _pAutoTweenInDuration() const override { return _fadeTime; }
    float _pAutoTweenOutDuration() const override { return _fadeTime; }
    bool _pIsAutoTweenOutBlocking() const override { return true; }
    bool _pIsTweeningIn() const override { return _tweenState == ScreenTweenType::TweenIn; }
    bool _pIsTweeningOut() const override { return _tweenState == ScreenTweenType::TweenOut; }
    void BeginAutoTweenIn() override;
    void BeginAutoTweenOut() override;
    void ForceEndTween() override;

    void OnCreate() override;
    void OnRegisterScreen() override;
    void OnUpdate() override;

private:
    static constexpr const char* LOG_TAG = "[Screen_DarkenOverlay] ";
    static constexpr const char* NO_DARKEN_LAYER_NAME = "NoDarken";

    /// What an element was like before it was lifted.
    struct IgnoredElementState {
        bool _hasCanvas = false;
        bool _canvasOverrideSorting = false;
        std::string _canvasSortingLayerName;
    };

    void Fade(float seconds);

    static inline PerRun<Ref<Screen_DarkenOverlay>> _instance;
    static inline PerRun<std::unordered_map<std::uint64_t, IgnoredElementState>> _sIgnoredElementStates;

    Ref<Image> _darkenImage;
    float _fadeTime = 0.3f;
    float _darkAlpha = 0;
    ScreenTweenType _tweenState = ScreenTweenType::Idle;
    std::unique_ptr<ScreenOverlayRequests> _darkenRequests;

    FIELDS(ScreenBase, _darkenImage, _fadeTime)
};
