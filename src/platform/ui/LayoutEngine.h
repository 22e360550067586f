#pragma once

#include <vector>

#include "platform/object/Ref.h"

class ScrollView;
class UiRect;

/// Does the layouts that were asked for, and no others.
class LayoutEngine {
public:
    static LayoutEngine& Current();

    /// The topmost element whose layout depends on this one gets its turn in the frame's layout.
    void Ask(UiRect& rect);
    /// This element and all below it, now.
    void Rebuild(UiRect& rect);
    /// Once a frame, with the topmost element of each canvas.
    void Run(const std::vector<UiRect*>& tops);
    /// The view's position is to hold through the next layout.
    void KeepPosition(ScrollView& view);

private:
    /// Finds out what nobody tells: objects that came below another parent, or into another order.
    void Check(UiRect& rect, const UiRect* parent);
    /// Its wishes are worked out when somebody asks for them: the layout of its parent, or its own fitter.
    void Measure(UiRect& rect, int axis, bool isAsked);
    void Arrange(UiRect& rect, int axis);

    std::vector<Ref<UiRect>> _asked, _now;
    std::vector<Ref<ScrollView>> _views;
    bool _isArranging = false;
};
