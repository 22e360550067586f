/*
 * Gathers requests for layout and works them off once a frame. Ask climbs to the topmost element
 * concerned and queues it; Run first looks for children that changed, then rebuilds what is
 * queued. A rebuild measures from the leaves upwards and arranges from the top downwards, the
 * whole width before the height. While it does so, _isArranging turns away further requests and
 * nested rebuilds.
 */
#include "platform/ui/LayoutEngine.h"

#include "platform/base/PerRun.h"
#include "platform/object/Errors.h"
#include "platform/ui/ContentFitter.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/UiPart.h"

namespace {
PerRun<LayoutEngine> engine;

template <class F>
void ForChildren(const UiRect& rect, F&& function) {
    for (const SceneObject* child : rect.Object().ChildList()) {
        if (!child->IsActiveInScene() || child->IsMarkedForDestruction()) continue;
        if (UiRect* childRect = UiRect::Find(*child)) function(*childRect);
    }
}
}  // namespace

LayoutEngine& LayoutEngine::Current() { return *engine; }

void LayoutEngine::Ask(UiRect& rect) {
    // What is arranged now gets its new size from above, and passes it on.
    if (_isArranging || !rect.IsActiveAndEnabled()) return;
    UiRect* top = &rect;
    // Climbs only through an unbroken chain of layouts: the first parent without one ends it, even
    // if there are layouts further up.
    for (UiRect* parent = rect.Parent(); parent && parent->Part<UiPart>(UiRect::Role::LAYOUT);
         parent = parent->Parent())
        top = parent;
    const bool hasLayout = top->Part<UiPart>(UiRect::Role::LAYOUT) || top->Part<UiPart>(UiRect::Role::FITTER);
    // The flag keeps an element from being queued twice.
    if (top->_isLayoutWanted || !hasLayout) return;
    top->_isLayoutWanted = true;
    _asked.push_back(top);
}

void LayoutEngine::Measure(UiRect& rect, int axis, bool isAsked) {
    const bool isLayout = rect.Part<UiPart>(UiRect::Role::LAYOUT);
    // Children come first, because a layout reads their wishes when it is measured itself.
    ForChildren(rect, [&](UiRect& child) { Measure(child, axis, isLayout); });
    const auto* fitter = rect.Part<ContentFitter>(UiRect::Role::FITTER);
    // Most wishes, those of texts above all, are never read.
    if (!isAsked && !fitter) return;
    LayoutWish wish;
    const auto* element = rect.Part<UiPart>(UiRect::Role::ELEMENT);
    for (const UiPart* part : rect._parts) {
        if (part != element) part->Measure(axis, wish);
    }
    // Comes last, because it overwrites where other parts only raise the wish.
    if (element) element->Measure(axis, wish);
    rect._wishes[static_cast<std::size_t>(axis)] = wish;
    if (fitter) fitter->Fit(axis);
}

void LayoutEngine::Arrange(UiRect& rect, int axis) {
    // The parent goes first, so that a layout below divides up a size that is already settled.
    if (auto* layout = rect.Part<UiPart>(UiRect::Role::LAYOUT)) layout->Arrange(axis);
    ForChildren(rect, [&](UiRect& child) { Arrange(child, axis); });
}

void LayoutEngine::Rebuild(UiRect& rect) {
    if (!rect.IsActiveAndEnabled() || _isArranging) return;
    _isArranging = true;
    Guarded("a layout", [&] {
        // Widths first: how high a text is depends on them.
        for (int axis = 0; axis < 2; ++axis) {
            Measure(rect, axis, false);
            Arrange(rect, axis);
        }
    });
    _isArranging = false;
    // If Rebuild was called directly while the element was still queued, Run finds the flag
    // cleared and skips it.
    rect._isLayoutWanted = false;
}

void LayoutEngine::Check(UiRect& rect, const UiRect* parent) {
    if (rect._placedIn != parent) rect.Place();
    std::uint64_t seen = 1;
    ForChildren(rect, [&](UiRect& child) {
        // Depends on the order as well: slots 2 and 5 give 1000008000020, slots 5 and 2 give
        // 1000011000026.
        seen = seen * 1'000'003 + child.Slot();
        Check(child, &rect);
    });
    if (seen == rect._childrenSeen) return;
    rect._childrenSeen = seen;
    if (rect.Part<UiPart>(UiRect::Role::LAYOUT)) Ask(rect);
}

void LayoutEngine::Run(const std::vector<UiRect*>& tops) {
    for (UiRect* top : tops) Check(*top, top->Parent());
    // A layout can make others necessary; one that never settles goes on in the next frame.
    for (int round = 0; round < 8 && !_asked.empty(); ++round) {
        // Requests made during this round land in the emptied _asked and wait for the next, so the
        // list being walked never grows.
        std::swap(_asked, _now);
        for (const Ref<UiRect>& rect : _now) {
            if (!rect || !rect->_isLayoutWanted) continue;
            rect->_isLayoutWanted = false;
            Rebuild(*rect);
        }
        _now.clear();
    }
    std::vector<Ref<ScrollView>> views;
    std::swap(views, _views);
    for (const Ref<ScrollView>& view : views) {
        if (view) view->KeepWish();
    }
}

void LayoutEngine::KeepPosition(ScrollView& view) { _views.push_back(view); }
