#include "ui/input/DpadUI.h"

#include <algorithm>
#include <cmath>

#include "platform/base/Log.h"
#include "platform/input/Screen.h"

namespace TovixEngine {

namespace {
/// The way from one rectangle to another: across the gap between them, or where they overlap, from middle to middle.
struct FocusLink {
    FocusLink(const Rect& from, const Rect& to) {
        const Vec2 fromMin(from.x, from.y), fromMax = fromMin + Vec2(from.width, from.height);
        const Vec2 toMin(to.x, to.y), toMax = toMin + Vec2(to.width, to.height);
        const Vec2 gap = glm::max(toMin - fromMax, 0.0f) + glm::min(toMax - fromMin, 0.0f);
        distance = glm::length(gap);
        direction = distance > 0 ? gap / distance : Unit((toMin + toMax - fromMin - fromMax) / 2.0f);
    }
    bool IsWithin(float degrees, Vec2 wanted) const {
        return glm::dot(direction, Unit(wanted)) >= std::cos(glm::radians(degrees));
    }
    static Vec2 Unit(Vec2 v) { return Normalised(Vec3(v, 0)); }

    Vec2 direction;
    float distance;
};

bool CanComeIntoWindow(const DpadUI::IElement& element) {
    const DpadUI::IScreen* screen = element._pScreen();
    const Rect rect = element._pRect();
    const bool isBeside = rect.x + rect.width < 0 || rect.x > Screen::Size().x;
    const bool isAboveOrBelow = rect.y + rect.height < 0 || rect.y > Screen::Size().y;
    return (!isBeside || (screen && screen->_pIsScrollingHorizontal())) &&
           (!isAboveOrBelow || (screen && screen->_pIsScrollingVertical()));
}
}  // namespace

// ---- the focus

void DpadUI::_pFocusElement(IElement* element) {
    if (element == _focusElem) return;
    IElement* const previous = std::exchange(_focusElem, element);
    if (previous) {
        previous->OnLostFocus();
        if (IScreen* screen = previous->_pScreen()) screen->OnElementLostFocus(*previous);
    }
    if (element) {
        element->OnGainedFocus();
        if (IScreen* screen = element->_pScreen()) screen->OnElementGainedFocus(*element);
    }
    _pOnFocusElementChanged.Raise(previous, element);
}

void DpadUI::ChangeFocus(Vec2 direction) {
    if (!_focusElem) return Log::Warning(_pLogTag() + "Cannot change focus because no current focus");
    if (IElement* best = FindBestElement(direction)) _pFocusElement(best);
}

DpadUI::IElement* DpadUI::FindBestElement(Vec2 direction) const {
    IElement* best = nullptr;
    // Close ones first, then the nearer.
    std::pair<bool, float> bestRank;
    for (IElement* element : _activeElements) {
        if (element == _focusElem || !IsTargetable(*element)) continue;
        const FocusLink link(_focusElem->_pRect(), element->_pRect());
        if (!link.IsWithin(ALLOW_ANGLE_MAX_DEFAULT, direction)) continue;
        const std::pair rank(!link.IsWithin(CLOSE_ANGLE_MAX_DEFAULT, direction), link.distance);
        if (!best || rank < bestRank) {
            best = element;
            bestRank = rank;
        }
    }
    return best;
}

void DpadUI::CheckFocus(IElement* preferred) {
    for (IElement* wanted : {_focusElem, preferred}) {
        if (std::ranges::count(_activeElements, wanted) > 0 && IsTargetable(*wanted)) return _pFocusElement(wanted);
    }
    const auto first = std::ranges::find_if(_activeElements, [&](IElement* element) { return IsTargetable(*element); });
    _pFocusElement(first == _activeElements.end() ? nullptr : *first);
}

bool DpadUI::IsTargetable(const IElement& element) const {
    return element._pIsVisible() && !IsBlocked(element) && CanComeIntoWindow(element);
}

// ---- screens and their elements

void DpadUI::OnShowScreen(IScreen* screen) {
    if (std::ranges::count(_activeScreens, screen) == 0) _activeScreens.push_back(screen);
    RefreshBlockingDepths();
    CheckFocus();
}

void DpadUI::OnShowScreenComplete(IScreen& screen) {
    ActivateElements(screen);
    CheckFocus(screen._pInitialFocusElement());
}

void DpadUI::OnExitScreen(IScreen& screen) {
    DeactivateElements(screen);
    CheckFocus();
}

void DpadUI::OnExitScreenComplete(IScreen* screen) {
    std::erase(_activeScreens, screen);
    RefreshBlockingDepths();
    CheckFocus();
}

void DpadUI::OnScreenLayoutChanged(IScreen& screen, bool isContentChanged, const std::vector<IElement*>* newElements) {
    if (isContentChanged && newElements) {
        for (IElement* element : *newElements) ActivateElement(element);
    } else if (isContentChanged) {
        DeactivateElements(screen);
        ActivateElements(screen);
    }
    for (int i = 0; i < screen._pElementCount(); ++i) {
        if (IElement* element = screen.GetElement(i)) element->RefreshRect();
    }
    RefreshBlockingDepths();
    CheckFocus();
}

void DpadUI::ActivateElement(IElement* element) {
    if (!element) return;
    if (std::ranges::count(_activeElements, element) == 0) _activeElements.push_back(element);
    element->RefreshRect();
}

void DpadUI::ActivateElements(const IScreen& screen) {
    for (int i = 0; i < screen._pElementCount(); ++i) ActivateElement(screen.GetElement(i));
}

void DpadUI::DeactivateElements(const IScreen& screen) {
    std::erase_if(_activeElements, [&](const IElement* element) { return element->_pScreen() == &screen; });
}

// ---- blocking

void DpadUI::RefreshBlockingDepths() {
    _blockingScreenDepth.reset();
    _blockingElementDepth.reset();
    for (const IScreen* screen : _activeScreens) {
        if (screen) {
            AddBlockingOf(*screen);
        } else {
            Log::Error(_pLogTag() + "Expected screen to have IScreen");
        }
    }
}

// A depth that is not set compares below every number.
void DpadUI::AddBlockingOf(const IScreen& screen) {
    const int depth = screen._pDepth();
    if (screen._pIsBlocking()) {
        if (depth <= _blockingScreenDepth) return;
        _blockingElementDepth.reset();
    } else {
        int elementDepth = 0;
        if (depth < _blockingScreenDepth || !screen.GetBlockingElementDepth(elementDepth)) return;
        if (depth == _blockingScreenDepth && elementDepth <= _blockingElementDepth) return;
        _blockingElementDepth = elementDepth;
    }
    _blockingScreenDepth = depth;
}

bool DpadUI::IsBlocked(const IElement& element) const {
    const IScreen* screen = element._pScreen();
    if (!screen) return _blockingScreenDepth.has_value();
    return screen->_pDepth() < _blockingScreenDepth ||
           (screen->_pDepth() == _blockingScreenDepth && element._pDepth() < _blockingElementDepth);
}

}  // namespace TovixEngine
