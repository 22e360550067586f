#pragma once

#include <vector>

#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"

class Animator;
class StateMachine;

namespace KorvaneOstrevoSDK {

class OstrevoPopupView;

/// The base of the campaigns' popups, which know nothing of the game's screens. Each has a view for either orientation
/// and is enabled while it shows. The back key closes the one shown last.
class OstrevoPopup : public Component {
public:
    MEMBER_ENUM(Style, SLIDE_IN, SCALE_UP)
    using OnPopupClosed = Callback<>;

    /// In the connection's orientation.
    virtual void Show(OnPopupClosed onClosed);
    /// Begins the closing; OnHidden ends it.
    virtual void Hide();
    virtual void OnHidden();

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

    /// Of the two, the one for the orientation at the last Show.
    template <class T>
    const T& ForOrientation(const T& landscape, const T& portrait) const {
        return _isPortrait ? portrait : landscape;
    }
    bool IsPortrait() const { return _isPortrait; }
    /// After the view has gone, and before the caller hears of it, who may show the popup again at once.
    virtual void OnViewClosed() {}

private:
    void LeaveStack();

    /// In the order in which they were shown.
    static inline PerRun<std::vector<Ref<OstrevoPopup>>> _popupStack;

    Style style = Style::SLIDE_IN;
    Ref<OstrevoPopupView> landscapeView, portraitView;
    Ref<Animator> landscapeAnimator, portraitAnimator;
    /// One for each style.
    std::vector<Ref<StateMachine>> landscapeAnimators, portraitAnimators;

    OnPopupClosed _onClosed;
    Ref<OstrevoPopupView> _activeView;
    bool _isPortrait = false;

    FIELDS(Component, style, landscapeView, portraitView, landscapeAnimator, portraitAnimator, landscapeAnimators,
           portraitAnimators)
    HANDLERS(Hide, OnHidden)
};

}  // namespace KorvaneOstrevoSDK
