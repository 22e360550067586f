/*
 * Refits canvases to a changed screen, follows touches and the wheel, runs the layout, paints, and
 * finds what lies under a press. Painting and hit testing share the sorted sheets, the path down
 * to a sheet and the matrices. Painting goes from back to front and testing from front to back, so
 * what is seen on top is asked first. Both then walk a sheet's tree, leaving out nested canvases
 * that sort themselves, since these are sheets with a turn of their own.
 */
#include "platform/ui/Interface.h"

#include <algorithm>
#include <optional>

#include "platform/base/PerRun.h"
#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Control.h"
#include "platform/ui/Gui.h"
#include "platform/ui/LayoutEngine.h"
#include "platform/ui/Mask.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/paint/Painter.h"

namespace {
using Role = UiPart::Role;

class Tester final : public HitTester {
    Hits HitTest(Vec2 position) override { return Interface::HitTest(position); }
} tester;

/// From an element's own space, y down from its pivot, to its canvas.
Mat4 Inside(const Mat4& outer, const SceneObject& object) {
    const Vec3 at = object.LocalPosition(), scale = object.LocalScale();
    Mat4 inner = outer;
    // Positions have y up and this space has y down, so y is subtracted: (10, 5) in an unturned
    // parent lands at (10, -5).
    inner[3] = outer[0] * at.x - outer[1] * at.y + outer[2] * at.z + outer[3];
    if (object.LocalRotation() != NO_TURN) {
        const Mat3 turn = glm::mat3_cast(object.LocalRotation());
        // The turn is carried over to y down: terms with exactly one y in them change their sign.
        // A quarter turn about z gives -outer[1], so the element's right points up, as it does
        // with y up.
        inner[0] = outer[0] * turn[0].x - outer[1] * turn[0].y + outer[2] * turn[0].z;
        inner[1] = -outer[0] * turn[1].x + outer[1] * turn[1].y - outer[2] * turn[1].z;
        inner[2] = outer[0] * turn[2].x - outer[1] * turn[2].y + outer[2] * turn[2].z;
    }
    if (scale != Vec3(1)) {
        // The fourth column is left out, so scaling happens about the pivot and does not move it.
        for (int i = 0; i < 3; ++i) inner[i] *= scale[i];
    }
    return inner;
}

/// The rectangle about its pivot, y down.
Rect Upside(const UiRect& rect, Vec2 size) {
    // The pivot counts from the bottom: 100 by 40 with pivot (0.5, 0) gives (-50, -40, 100, 40),
    // all of it above the pivot.
    return {-size.x * rect.Pivot().x, -size.y * (1 - rect.Pivot().y), size.x, size.y};
}

Mat4 TopMatrix(const Canvas& top) {
    Mat4 matrix(1);
    // A screen canvas is painted from its upper left corner, so its own origin goes to the middle.
    // One in the world keeps its origin.
    if (top.GetMode() == Canvas::Mode::SCREEN) matrix[3] = Vec4(top.Rectangle().Size() / 2.0f, 0, 1);
    return matrix;
}

int Depth(const SceneObject* object) {
    int depth = 0;
    for (; object; object = object->Parent().Get()) ++depth;
    return depth;
}

// Whether a is painted before b in the tree: parents before their children, siblings by index.
bool ComesBefore(const SceneObject* a, const SceneObject* b) {
    const int depthA = Depth(a), depthB = Depth(b);
    // Only the deeper of the two is lifted, until both are at the same depth.
    for (int i = depthB; i < depthA; ++i) a = a->Parent().Get();
    for (int i = depthA; i < depthB; ++i) b = b->Parent().Get();
    // One lies above the other in the tree, and the upper one comes first.
    if (a == b) return depthA < depthB;
    // Climbs until both hang from the same parent. In separate trees that is null for both, and
    // the roots' indices decide.
    while (a->Parent().Get() != b->Parent().Get()) {
        a = a->Parent().Get();
        b = b->Parent().Get();
    }
    return a->SiblingIndex() < b->SiblingIndex();
}
}  // namespace

struct Interface::State {
    // The tester is registered when the state is made, so presses reach the interface once
    // something has asked for it.
    State() { Pointers::Add(tester, Pointers::Place::INTERFACE); }

    std::vector<Canvas*> canvases;  // switched on
    std::vector<Canvas*> sheets;    // those that sort themselves, from the back to the front
    // Filled anew by each PathTo, so an earlier answer is overwritten by the next call.
    std::vector<const UiRect*> path;
    CameraView worldView;
    int screenSeen = 0;
};

Interface::State& Interface::Current() {
    static PerRun<State> state;
    return state;
}

void Interface::Add(Canvas& canvas) { Current().canvases.push_back(&canvas); }
void Interface::Remove(Canvas& canvas) {
    // Both lists hold bare pointers, and sheets keeps its entries between sorts, so a canvas has
    // to leave both.
    std::erase(Current().canvases, &canvas);
    std::erase(Current().sheets, &canvas);
}

void Interface::SetWorldView(const CameraView& view) { Current().worldView = view; }
const CameraView& Interface::WorldView() { return Current().worldView; }

// ---- the frame

void Interface::FollowScreen() {
    State& state = Current();
    if (state.screenSeen == Screen::Version()) return;
    state.screenSeen = Screen::Version();
    // Goes over a copy, so the loop stays valid if fitting a canvas adds or removes one.
    for (Canvas* canvas : std::vector<Canvas*>(state.canvases)) canvas->FillScreen();
}

void Interface::FollowInput() {
    const auto& touches = Input::Touches();
    const bool hasBegun = std::any_of(touches.begin(), touches.end(),
                                      [](const Touch& touch) { return touch.phase == Touch::Phase::BEGAN; });
    // A control that is pressed notes the frame in Select. A touch that begins in a frame without
    // such a note landed elsewhere and takes the selection away.
    if (hasBegun && !Control::WasSelectedNow()) Control::ClearSelection();
    if (Input::Wheel() == 0 || !Pointers::IsEnabled()) return;
    const Ref<SceneObject> under = HitTest(Input::PointerPosition()).object;
    // The wheel goes to the scroll view around whatever lies under the pointer, not to the topmost
    // view.
    if (const Ref<ScrollView> view = under ? under->GetAbove<ScrollView>() : nullptr) view->TurnWheel(Input::Wheel());
}

void Interface::Layout() {
    static std::vector<UiRect*> tops;
    tops.clear();
    for (const Canvas* canvas : Current().canvases) {
        // Nested canvases are part of a topmost one's tree and are not handed over as starting
        // points.
        if (&canvas->Root() == canvas) tops.push_back(&canvas->Rectangle());
    }
    LayoutEngine::Current().Run(tops);
}

/// While a service's page lies over the game no frame runs, but the window may get another size.
void Interface::FitWithoutFrame() {
    FollowScreen();
    // The hooks below need the new sizes, so the layout runs before them.
    Layout();
    // Signs and bubbles find their places in the world in these hooks.
    for (Canvas* canvas : std::vector<Canvas*>(Current().canvases)) {
        // A nested canvas is reached from its topmost one; taking it again would run its hooks
        // twice.
        if (&canvas->Root() != canvas) continue;
        for (const Ref<Component>& part : canvas->Object().GetAllBelow<Component>()) {
            // Checked right before its turn, since an earlier hook may have destroyed it or
            // switched it off.
            if (!part || !part->IsActiveAndEnabled()) continue;
            Guarded(*part, [&] {
                part->EnsureStarted();
                part->OnLateUpdate();
            });
        }
    }
    // The hooks may have moved or resized elements, so the layout runs once more before painting.
    Layout();
}

// A class of its own, since the frame's steps may not name what is private.
struct Interface::Steps {
    // The low number puts this before the input step, so the wheel is tested against canvases that
    // have been refitted.
    static inline const FrameStep screen{App::Phase::INPUT, [] { FollowScreen(); }, -200};
    static inline const FrameStep input{App::Phase::INPUT, [] { FollowInput(); }};
    static inline const FrameStep layout{App::Phase::LAYOUT, [] { Layout(); }};
};

// ---- the order of the canvases

bool Interface::IsSheet(const Canvas& canvas) { return canvas.IsSorting() || &canvas.Root() == &canvas; }

const std::vector<Canvas*>& Interface::SortedSheets() {
    State& state = Current();
    // Kept from the last time, so that it is nearly sorted.
    std::erase_if(state.sheets, [](const Canvas* canvas) { return !IsSheet(*canvas); });
    for (Canvas* canvas : state.canvases) {
        if (IsSheet(*canvas) && std::find(state.sheets.begin(), state.sheets.end(), canvas) == state.sheets.end())
            state.sheets.push_back(canvas);
    }
    const auto isBehind = [](const Canvas* a, const Canvas* b) {
        // The mode is that of the topmost canvas. Canvases in the world lie behind those on the
        // screen, whatever their layer or order; after that the layer, the sorting order and the
        // place in the tree decide, in this sequence.
        const bool isScreenA = a->Root()._mode == Canvas::Mode::SCREEN,
                   isScreenB = b->Root()._mode == Canvas::Mode::SCREEN;
        if (isScreenA != isScreenB) return isScreenB;
        if (a->LayerPlace() != b->LayerPlace()) return a->LayerPlace() < b->LayerPlace();
        if (a->_sortingOrder != b->_sortingOrder) return a->_sortingOrder < b->_sortingOrder;
        return a != b && ComesBefore(&a->Object(), &b->Object());
    };
    if (!std::is_sorted(state.sheets.begin(), state.sheets.end(), isBehind))
        std::stable_sort(state.sheets.begin(), state.sheets.end(), isBehind);
    return state.sheets;
}

/// The elements from the topmost canvas down to the parent of a canvas; null when one of them hides it.
const std::vector<const UiRect*>* Interface::PathTo(const Canvas& canvas) {
    std::vector<const UiRect*>& path = Current().path;
    path.clear();
    // One that is switched off counts as no canvas, so it may also lie above what looks like the topmost one.
    const UiRect* top = &canvas.Root().Rectangle();
    // False for a topmost canvas: its path stays empty, and the loop only looks for hidden
    // parents.
    bool isInside = &canvas.Rectangle() != top;
    for (const UiRect* rect = canvas.Rectangle().Parent(); rect; rect = rect->Parent()) {
        if (rect->_isHidden) return nullptr;
        // The topmost one is still added, and what lies above it is not. For a sheet in a panel in
        // a topmost canvas the path is that canvas, then the panel. The sheet's own hidden flag is
        // left to PaintTree and Seek.
        if (isInside) path.push_back(rect);
        isInside &= rect != top;
    }
    // Gathered upwards, but matrices have to be multiplied from the outside in.
    std::reverse(path.begin(), path.end());
    return &path;
}

// ---- painting

namespace {
Mat4 CornerOf(const Mat4& matrix, const Rect& box) {
    Mat4 corner = matrix;
    // Moves the origin from the pivot to the upper left corner, so that parts can paint from 0, 0
    // to their size.
    corner[3] += matrix[0] * box.x + matrix[1] * box.y;
    return corner;
}

/// Its content is lower while a control is pressed.
Mat4 ContentOf(const Mat4& matrix, const Control* control, float sink) {
    Mat4 content = matrix;
    if (control) content[3] += matrix[1] * (sink * control->PressAmount());
    return content;
}

void Clip(Painter& painter, const UiRect& rect, const Mat4& matrix, const Mask& mask) {
    const Vec2 size = rect.Size();
    // Leaves the transform changed and a clip open: whoever calls this sets the transform for what
    // it paints next, and pops the clip.
    painter.SetTransform(CornerOf(matrix, Upside(rect, size)));
    painter.PushClip({0, 0, size.x, size.y}, mask.Radius());
}
}  // namespace

void Interface::Paint(Painter& painter) {
    // True when the window has changed size since the last input step. FollowScreen notes the
    // version, so this happens once per change.
    if (Current().screenSeen != Screen::Version()) FitWithoutFrame();
    for (const Canvas* sheet : SortedSheets()) PaintSheet(painter, *sheet);
    // The last element's tint and grey would otherwise carry over to the panels.
    painter.SetTint({});
    painter.SetGrey(0);
    Gui::Paint(painter);
}

void Interface::PaintSheet(Painter& painter, const Canvas& canvas) {
    const Canvas& top = canvas.Root();
    const auto* path = PathTo(canvas);
    if (!path) return;
    const Vec2 size = top.Rectangle().Size();
    if (top._mode == Canvas::Mode::SCREEN) {
        painter.SetCanvas(Painter::FlatCanvas({0, 0, size.x, size.y}));
    } else {
        const Vec2 screen = Screen::Size();
        const CameraView& view = WorldView();
        // Left out when its origin is level with the camera or behind it.
        if (glm::dot(top.Position() - view.position, view.rotation * FORWARD) <= 0) return;
        Mat4 place = top.Object().WorldMatrix();
        // The world has y up and the elements have y down.
        place[1] = -place[1];
        painter.SetCanvas(view.Projection(screen.x / screen.y) * view.View() * place);
    }

    Mat4 matrix = TopMatrix(top);
    float alpha = 1;
    int clips = 0;
    if (top._mode == Canvas::Mode::WORLD && top.IsHiddenByThings()) {
        painter.PushWorldClip();
        ++clips;
    }
    // Nothing on the path is painted here. It only yields what PaintTree would have handed down:
    // place, fading, clips and sinking.
    for (const UiRect* rect : *path) {
        // TopMatrix has already placed the topmost one.
        if (rect != &top.Rectangle()) matrix = Inside(matrix, rect->Object());
        if (const auto* group = rect->Part<CanvasGroup>(Role::GROUP)) alpha *= group->Alpha();
        if (const auto* mask = rect->Part<Mask>(Role::MASK)) {
            Clip(painter, *rect, matrix, *mask);
            ++clips;
        }
        const auto* control = rect->Part<Control>(Role::CONTROL);
        // After the mask, so that the content sinks while the clip around it stays.
        matrix = ContentOf(matrix, control, control ? control->_sink : 0);
    }
    if (&canvas != &top) matrix = Inside(matrix, canvas.Object());
    PaintTree(painter, canvas.Rectangle(), matrix, alpha);
    for (; clips > 0; --clips) painter.PopClip();
}

void Interface::PaintTree(Painter& painter, const UiRect& rect, const Mat4& matrix, float alpha) {
    if (rect._isHidden) return;
    if (const auto* group = rect.Part<CanvasGroup>(Role::GROUP)) alpha *= group->Alpha();
    // Ends the whole branch. Seek does not look at alpha, so faded elements still take presses.
    if (alpha <= 0) return;
    const auto* control = rect.Part<Control>(Role::CONTROL);
    if (rect.Part<UiPart>(Role::GRAPHIC)) {
        const Vec2 size = rect.Size();
        const PaintContext context{painter, size, alpha, control ? control->PressAmount() : 0};
        painter.SetTransform(CornerOf(matrix, Upside(rect, size)));
        for (UiPart* part : rect._parts) {
            if (part->GetRole() != Role::GRAPHIC) continue;
            // Set again for each part, because the one before may have left another tint or grey
            // behind.
            painter.SetTint({1, 1, 1, alpha});
            painter.SetGrey(0);
            part->Paint(context);
        }
    }
    const auto& children = rect.Object().ChildList();
    if (children.empty()) return;
    const auto* mask = rect.Part<Mask>(Role::MASK);
    if (mask) Clip(painter, rect, matrix, *mask);
    // Applies to the children alone. The element's own graphics learn of the press through the
    // context and are not moved here.
    const Mat4 content = ContentOf(matrix, control, control ? control->_sink : 0);
    for (const SceneObject* child : children) {
        if (!child->IsActiveInScene()) continue;
        const UiRect* childRect = UiRect::Find(*child);
        if (!childRect) continue;
        const auto* canvas = childRect->Part<Canvas>(Role::CANVAS);
        if (canvas && canvas->IsSorting()) continue;
        PaintTree(painter, *childRect, Inside(content, *child), alpha);
    }
    if (mask) painter.PopClip();
}

// ---- presses

struct Interface::Search {
    // In the space of the topmost canvas, y down, which is also where the matrices lead.
    Vec2 point{0};
    /// The first control that was missed by little.
    const UiRect* missed = nullptr;
    HitTester::Hits hits;
};

namespace {
/// From the canvas into an element; none when that is seen from the side, or has no size.
std::optional<Vec2> Into(const Mat4& matrix, Vec2 point) {
    const Vec2 right(matrix[0]), down(matrix[1]), way = point - Vec2(matrix[3]);
    const float area = right.x * down.y - right.y * down.x;
    if (std::abs(area) < 1e-9f) return std::nullopt;
    // Solves for the point by the two axes: with right (2, 0), down (0, 2) and way (10, 6) the
    // area is 4, and the result (5, 3).
    return Vec2(way.x * down.y - way.y * down.x, right.x * way.y - right.y * way.x) / area;
}
}  // namespace

// Gives the frontmost element in this branch that takes the press. Null does not mean that nothing
// happened: near misses and elements that merely listen are noted in the search on the way.
const UiRect* Interface::Seek(Search& search, const UiRect& rect, const Mat4& matrix) {
    if (rect._isHidden || rect._isDeafToPresses) return nullptr;
    const auto* group = rect.Part<CanvasGroup>(Role::GROUP);
    const auto* control = rect.Part<Control>(Role::CONTROL);
    if (group && !group->TakesPresses()) return nullptr;
    if (control && control->GetPresses() == UiPart::Presses::IGNORED) return nullptr;
    const std::optional<Vec2> point = Into(matrix, search.point);
    if (!point) return nullptr;
    const Rect box = Upside(rect, rect.Size());
    const bool isInside = box.Contains(*point);
    // What a mask cuts off cannot be pressed either. Without a mask the children are still asked,
    // as they may reach beyond this box.
    if (rect.Part<Mask>(Role::MASK) && !isInside) return nullptr;

    const auto& children = rect.Object().ChildList();
    // The last child is painted on top, so it is asked first.
    for (std::size_t i = children.size(); i-- > 0;) {
        const SceneObject& child = *children[i];
        if (!child.IsActiveInScene() || child.IsMarkedForDestruction()) continue;
        const UiRect* childRect = UiRect::Find(child);
        if (!childRect) continue;
        const auto* canvas = childRect->Part<Canvas>(Role::CANVAS);
        if (canvas && canvas->IsSorting()) continue;
        // Unlike in painting, the sinking is left out, so the content of a pressed control is
        // still hit where it lies at rest.
        if (const UiRect* found = Seek(search, *childRect, Inside(matrix, child))) return found;
    }

    if (!isInside) {
        if (!control || search.missed) return nullptr;
        // A control of 100 by 40 with a least size of 144 gains 22 on the left and right and 52
        // above and below. A side that is large enough gains nothing.
        const Vec2 more = glm::max(Vec2(control->_leastPressSize) - Vec2(box.width, box.height), Vec2(0));
        const Rect grown{box.x - more.x / 2, box.y - more.y / 2, box.width + more.x, box.height + more.y};
        if (grown.Contains(*point)) search.missed = &rect;
        return nullptr;
    }
    bool isHeard = false;
    // One part that takes the press is enough, whatever the others say.
    for (const UiPart* part : rect._parts) {
        const UiPart::Presses presses = part->GetPresses();
        if (presses == UiPart::Presses::TAKEN) return &rect;
        isHeard |= presses == UiPart::Presses::HEARD;
    }
    // The search goes on behind it, so several listeners can gather, from front to back.
    if (isHeard) search.hits.passed.push_back(rect.Object());
    return nullptr;
}

HitTester::Hits Interface::HitTest(Vec2 position) {
    Search search;
    if (Gui::Takes(position) && !Current().canvases.empty()) {
        // The panel has no object of its own, so a canvas stands for it. That way the press counts
        // as landing on the interface.
        search.hits.object = Current().canvases.front()->Root().Object();
        return search.hits;
    }
    const UiRect* found = nullptr;
    const std::vector<Canvas*>& sheets = SortedSheets();
    for (std::size_t i = sheets.size(); i-- > 0 && !found;) {
        const Canvas& canvas = *sheets[i];
        const Canvas& top = canvas.Root();
        const auto* path = PathTo(canvas);
        const auto place = top.ToWorld(position);
        if (!path || !place) continue;
        const Vec3 local = top.Object().ToLocal(*place);
        // Into the space of the matrices: on a screen canvas of 800 by 600, local (100, 50)
        // becomes (500, 250).
        search.point = Vec2(local.x, -local.y) + Vec2(TopMatrix(top)[3]);
        Mat4 matrix = TopMatrix(top);
        bool isReached = true;
        for (const UiRect* rect : *path) {
            if (rect != &top.Rectangle()) matrix = Inside(matrix, rect->Object());
            const auto* group = rect->Part<CanvasGroup>(Role::GROUP);
            // Seek starts at the sheet, so what its parents forbid has to be checked here:
            // deafness, groups that let presses through, and masks that do not contain the point.
            isReached &= !rect->_isDeafToPresses && (!group || group->TakesPresses());
            if (!rect->Part<Mask>(Role::MASK)) continue;
            const auto point = Into(matrix, search.point);
            isReached &= point && Upside(*rect, rect->Size()).Contains(*point);
        }
        if (!isReached) continue;
        if (&canvas != &top) matrix = Inside(matrix, canvas.Object());
        found = Seek(search, canvas.Rectangle(), matrix);
    }
    // A near miss beats a plain background but not another control that was really hit.
    if (search.missed && !(found && found->Object().GetAbove<Control>())) found = search.missed;
    if (found) {
        search.hits.object = found->Object();
        search.hits.worldPosition = found->FindCanvas()->ToWorld(position).value_or(Vec3(0));
        const Ref<Control> control = found->Object().GetAbove<Control>();
        // Taken from the control that the element belongs to, since a press may land on a picture
        // or text within it.
        search.hits.isTappedInARow = control && control->_isTappedInARow;
    }
    return search.hits;
}
