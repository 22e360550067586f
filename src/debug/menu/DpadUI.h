#pragma once

#include "platform/base/Maths.h"

/// What moving a focus with a direction pad needs to know. The game has no such navigation; only the debug menu
/// describes itself this way.
namespace DpadUI {

class IScreen;

class IElement {
public:
    virtual ~IElement() = default;
    virtual IScreen& _pScreen() const = 0;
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
    virtual int _pDepth() const = 0;
    virtual bool _pIsBlocking() const = 0;
    virtual bool _pIsScrollingHorizontal() const = 0;
    virtual bool _pIsScrollingVertical() const = 0;
    /// Whether an element blocks those below it, and at which depth.
    virtual bool GetBlockingElementDepth(int& depth) const = 0;
    virtual void OnElementGainedFocus(IElement& element) = 0;
    virtual void OnElementLostFocus(IElement& element) = 0;
};

}  // namespace DpadUI
