#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "platform/base/Maths.h"
#include "platform/object/Event.h"

namespace TovixEngine {

/// Moves one focus between the elements of the screens that are shown, as a direction pad or the arrow keys would.
///
/// It owns neither screens nor elements: each must live until the notice that takes it out has returned.
class DpadUI {
public:
    class IScreen;

    class IElement {
    public:
        virtual ~IElement() = default;
        virtual IScreen* _pScreen() const = 0;
        /// In pixels from the window's lower left corner.
        virtual Rect _pRect() const = 0;
        virtual int _pDepth() const = 0;
        virtual bool _pIsVisible() const = 0;
        virtual void RefreshRect() = 0;
        virtual void OnGainedFocus() = 0;
        virtual void OnLostFocus() = 0;
    };

    class IScreen {
    public:
        virtual ~IScreen() = default;
        virtual int _pElementCount() const = 0;
        virtual IElement* GetElement(int index) const = 0;
        virtual IElement* _pInitialFocusElement() const = 0;
        /// Higher is in front.
        virtual int _pDepth() const = 0;
        /// Keeps the focus from all screens behind it.
        virtual bool _pIsBlocking() const = 0;
        // Elements outside the window can be reached along these.
        virtual bool _pIsScrollingHorizontal() const = 0;
        virtual bool _pIsScrollingVertical() const = 0;
        /// Whether one of its elements blocks what is behind that, and at which depth of elements.
        virtual bool GetBlockingElementDepth(int& depth) const = 0;
        virtual void OnElementGainedFocus(IElement& element) = 0;
        virtual void OnElementLostFocus(IElement& element) = 0;
    };

    /// The element before and the one now; either may be none.
    using DOnFocusElementChanged = Event<IElement*, IElement*>;

    // In degrees beside the direction. What lies close to it beats whatever else is allowed, however near that is.
    static constexpr float CLOSE_ANGLE_MAX_DEFAULT = 10;
    static constexpr float ALLOW_ANGLE_MAX_DEFAULT = 60;

    explicit DpadUI(std::string instanceId) : _instanceId(std::move(instanceId)) {}

    IElement* _pFocusElement() const { return _focusElem; }
    void _pFocusElement(IElement* element);
    /// To the best element that way (y is up); without one it stays.
    void ChangeFocus(Vec2 direction);
    int _pActiveScreenCount() const { return static_cast<int>(_activeScreens.size()); }

    // A screen blocks from the first of these to the last; its elements take the focus between the middle two.
    void OnShowScreen(IScreen* screen);
    void OnShowScreenComplete(IScreen& screen);
    void OnExitScreen(IScreen& screen);
    void OnExitScreenComplete(IScreen* screen);
    /// When its content has changed, the new elements join; without a list of them, all are taken anew.
    void OnScreenLayoutChanged(IScreen& screen, bool isContentChanged = false,
                               const std::vector<IElement*>* newElements = nullptr);

    DOnFocusElementChanged _pOnFocusElementChanged;

private:
    std::string _pLogTag() const { return "[DpadUI:" + _instanceId + "] "; }
    void ActivateElement(IElement* element);
    void ActivateElements(const IScreen& screen);
    void DeactivateElements(const IScreen& screen);
    void RefreshBlockingDepths();
    void AddBlockingOf(const IScreen& screen);
    bool IsBlocked(const IElement& element) const;
    bool IsTargetable(const IElement& element) const;
    void CheckFocus(IElement* preferred = nullptr);
    IElement* FindBestElement(Vec2 direction) const;

    std::string _instanceId;
    std::vector<IScreen*> _activeScreens;
    std::vector<IElement*> _activeElements;
    IElement* _focusElem = nullptr;
    /// Screens below this depth are blocked, and at this depth the elements below the second one.
    std::optional<int> _blockingScreenDepth;
    std::optional<int> _blockingElementDepth;
};

}  // namespace TovixEngine
