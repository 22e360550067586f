/*
 * Works out an element's place from its anchors, pivot, position and size delta, and writes it to
 * the object's local position. That position can also be changed from outside, so TakeMove first
 * reads such a move back into _position, and Place then writes the result and goes on to the
 * children if size or pivot changed. Setters follow this order: take the move under the old
 * values, change one, place. The rectangle also lists the enabled parts of its object for painting
 * and layout, and asks the layout engine for a new layout when these or the size change.
 */
#include "platform/ui/UiRect.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "platform/object/Registration.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/LayoutEngine.h"
#include "platform/ui/UiPart.h"

REGISTER(UiRect)

namespace {
class WrittenFrameValue final : public detail::TypedValue<WrittenFrame> {
    std::string Name() const override { return "x, y, width and height"; }
    void ReadAs(WrittenFrame& value, const Json& json, FieldReader&) const override {
        float n[4];
        for (int i = 0; i < 4; ++i) {
            if (json.Size() != 4 || !json[i].IsNumber()) detail::Refuse(*this, json);
            n[i] = json[i].AsFloat();
        }
        // Turns y down into y up: [10, 20, 100, 50] gives the offsets (10, -70) and (110, -20).
        // SetOffsets uses the pivot, which must therefore be read before.
        value.rect->SetOffsets({n[0], -n[1] - n[3]}, {n[0] + n[2], -n[1]});
    }
    // Copies nothing: the numbers live in _position and _size, which are fields themselves, and
    // the pointer must stay on its own rectangle.
    void CopyAs(WrittenFrame&, const WrittenFrame&, const CopyMap&) const override {}
    std::string TextAs(const WrittenFrame& value) const override {
        const Vec2 corner(value.rect->OffsetMin().x, -value.rect->OffsetMax().y), size = value.rect->SizeDelta();
        return fmt::format("{}, {}, {}, {}", corner.x, corner.y, size.x, size.y);
    }
};
}  // namespace

template <>
const ValueType& ValueTypeOf<WrittenFrame>() {
    static const WrittenFrameValue type;
    return type;
}

UiRect* UiRect::Find(const SceneObject& object) {
    // Asked for every element in every frame, so without a cast at run time.
    for (const auto& component : object.Components()) {
        // UiRect is final, so comparing the exact class is enough for the cast.
        if (&component->ClassTraits() == &TraitsOf<UiRect>()) return static_cast<UiRect*>(component.get());
    }
    return nullptr;
}

UiRect& UiRect::Of(SceneObject& object) {
    UiRect* rect = Find(object);
    return rect ? *rect : object.Add<UiRect>();
}

UiRect* UiRect::Parent() const {
    const SceneObject* parent = Object().Parent().Get();
    return parent ? Find(*parent) : nullptr;
}

// ---- place and size

Vec2 UiRect::AnchorPoint(Vec2 parentSize, Vec2 parentPivot) const {
    // The pivot's share of the way between the anchors, measured from the parent's pivot. In a
    // parent of 400 by 200 with its pivot in the middle, anchors at (1, 1) give (200, 100).
    return (_anchors.min + (_anchors.max - _anchors.min) * _pivot - parentPivot) * parentSize;
}

void UiRect::TakeMove() const {
    const Vec2 now(Object().LocalPosition());
    // Compares the count seen last time with the present one and stores the present one in the
    // same step.
    const bool wasWritten = std::exchange(_positionWritesSeen, Object().PositionWrites()) != Object().PositionWrites();
    // Below a new parent the same numbers mean another place.
    if (now == _placedAt && !(wasWritten && Parent() != _placedIn)) return;
    _placedAt = now;
    _position = now;
    if (const UiRect* parent = Parent()) {
        // The move was made while the parent had its last placed size, so that one counts. It is
        // negative until the parent has been placed; then the computed size serves.
        _position -= AnchorPoint(parent->_placedSize.x < 0 ? parent->Size() : parent->_placedSize, parent->_pivot);
    }
}

void UiRect::Place() {
    // Without this, a move from outside would be overwritten below.
    TakeMove();
    const UiRect* parent = Parent();
    _placedIn = parent;
    _placedAt = _position;
    if (parent) _placedAt += AnchorPoint(parent->Size(), parent->_pivot);
    Object().SetLocalPosition({_placedAt, Object().LocalPosition().z});
    // Read after the write above, so that this own write does not pass for somebody's move.
    _positionWritesSeen = Object().PositionWrites();

    const Vec2 size = Size();
    // Children depend on this size and pivot alone, so a mere move ends here; they move along with
    // the object.
    if (size == _placedSize && _pivot == _placedPivot) return;
    const bool hasNewSize = size != _placedSize;
    // Where somebody moved a child, that was inside the old size.
    const auto& children = Object().ChildList();
    for (const SceneObject* child : children) {
        if (const UiRect* rect = Find(*child)) rect->TakeMove();
    }
    // Changed only after the children have taken their moves, which they measure against the old
    // size.
    _placedSize = size;
    _placedPivot = _pivot;
    for (std::size_t i = 0; i < children.size(); ++i) {
        if (UiRect* rect = Find(*children[i])) rect->Place();
    }
    if (!hasNewSize) return;
    AskForLayout();
    // By index, since a part that joins during the call may make the list move in memory.
    for (std::size_t i = 0; i < _parts.size(); ++i) _parts[i]->OnSizeChanged();
}

void UiRect::SetAnchors(Vec2 min, Vec2 max) {
    const Anchors anchors{min, max};
    if (_anchors == anchors) return;
    // The position is reckoned from the anchors, so an outside move must be read before they
    // change.
    TakeMove();
    _anchors = anchors;
    Place();
}

void UiRect::SetPivot(Vec2 pivot) {
    if (_pivot == pivot) return;
    TakeMove();
    _pivot = pivot;
    Place();
}

Vec2 UiRect::AnchoredPosition() const {
    TakeMove();
    return _position;
}

void UiRect::SetAnchoredPosition(Vec2 position) {
    // Brings _position up to date first, or the comparison might be with a place the object has
    // already left.
    TakeMove();
    if (_position == position) return;
    _position = position;
    Place();
}

void UiRect::SetSizeDelta(Vec2 size) {
    if (_size == size) return;
    TakeMove();
    _size = size;
    Place();
}

Vec2 UiRect::Size() const {
    const Vec2 span = _anchors.max - _anchors.min;
    // Asks the parent only when the anchors span something. With anchors from 0 to 1 in a parent
    // 400 wide, a delta of -20 gives 380.
    const UiRect* parent = span == Vec2(0) ? nullptr : Parent();
    return parent ? parent->Size() * span + _size : _size;
}

// Changes the delta by the difference: a width of 380 with a delta of -20 becomes 300 with -20 +
// 300 - 380 = -100.
void UiRect::SetSize(Vec2 size) { SetSizeDelta(_size + size - Size()); }

void UiRect::SetOffsets(Vec2 min, Vec2 max) {
    SetSizeDelta(max - min);
    // Needs the new _size, so the size is set first.
    SetAnchoredPosition(min + _size * _pivot);
}

void UiRect::SetInsetAndSize(Edge edge, float inset, float size) {
    const int axis = edge == Edge::LEFT || edge == Edge::RIGHT ? 0 : 1;
    const bool isHigh = edge == Edge::RIGHT || edge == Edge::TOP;
    Anchors anchors = _anchors;
    anchors.min[axis] = anchors.max[axis] = isHigh ? 1 : 0;
    Vec2 delta = _size, position = AnchoredPosition();
    delta[axis] = size;
    // At the right edge with inset 10, size 100 and pivot 0.5 this gives -60, so the rectangle
    // reaches from -110 to -10. The other axis keeps its anchors, delta and position.
    position[axis] = isHigh ? -inset - size * (1 - _pivot[axis]) : inset + size * _pivot[axis];
    SetAnchors(anchors.min, anchors.max);
    SetSizeDelta(delta);
    SetAnchoredPosition(position);
}

void UiRect::SetAlong(int axis, float from, float length) {
    // Layout runs from the left and from the top, hence TOP for axis 1.
    SetInsetAndSize(axis == 0 ? Edge::LEFT : Edge::TOP, from, length);
}

void UiRect::Fill(float margin) {
    SetAnchors(Vec2(0), Vec2(1));
    SetOffsets(Vec2(margin), Vec2(-margin));
}

// ---- where it is

Rect UiRect::LocalRect() const {
    const Vec2 size = Size(), corner = -size * _pivot;
    return {corner.x, corner.y, size.x, size.y};
}

std::array<Vec3, 4> UiRect::WorldCorners() const {
    const Rect rect = LocalRect();
    const float right = rect.x + rect.width, top = rect.y + rect.height;
    const SceneObject& object = Object();
    return {object.ToWorld({rect.x, rect.y, 0}), object.ToWorld({rect.x, top, 0}), object.ToWorld({right, top, 0}),
            object.ToWorld({right, rect.y, 0})};
}

namespace {
template <class F>
Rect BoxRound(const std::array<Vec3, 4>& corners, F&& convert) {
    // Starts inside out, so that the first corner replaces both. Corners are converted one by one
    // because a turned rectangle needs a larger box.
    Vec2 least(std::numeric_limits<float>::max()), most(std::numeric_limits<float>::lowest());
    for (const Vec3& corner : corners) {
        const Vec2 place(convert(corner));
        least = glm::min(least, place);
        most = glm::max(most, place);
    }
    return {least.x, least.y, most.x - least.x, most.y - least.y};
}
}  // namespace

Rect UiRect::BoundsIn(const SceneObject& space) const {
    const Mat4 toSpace = glm::inverse(space.WorldMatrix());
    return BoxRound(WorldCorners(), [&](Vec3 corner) { return Vec3(toSpace * Vec4(corner, 1)); });
}

Rect UiRect::ScreenRect() const {
    const Ref<Canvas> canvas = FindCanvas();
    // Without a canvas there are no pixels to convert to, and the result is an empty rectangle.
    if (!canvas) return {};
    return BoxRound(WorldCorners(), [&](Vec3 corner) { return canvas->ToPixels(corner); });
}

Ref<Canvas> UiRect::FindCanvas() const { return Object().GetAbove<Canvas>(); }

// ---- layout

void UiRect::RebuildLayout() { LayoutEngine::Current().Rebuild(*this); }
void UiRect::AskForLayout() { LayoutEngine::Current().Ask(*this); }

// ---- life

void UiRect::OnCreate() {
    Component::OnCreate();
    // An object that only holds others together fills its parent.
    SceneObject* parent = Object().Parent().Get();
    // Done before Place, which needs the parent's rectangle for its size. A parent with no
    // rectangle anywhere above it gets none.
    if (parent && !Find(*parent) && parent->GetAbove<UiRect>()) parent->Add<UiRect>().Fill();
    Place();
}

void UiRect::OnEnable() {
    Component::OnEnable();
    Place();
    AskForLayout();
}

void UiRect::OnDisable() {
    // What the parent hands out among its children may change when one goes.
    if (UiRect* parent = Parent()) parent->AskForLayout();
    Component::OnDisable();
}

void UiRect::OnFieldsChanged() {
    Component::OnFieldsChanged();
    Place();
}

void UiRect::Join(UiPart& part) {
    // In the order in which the object has them: they are painted so.
    const auto& components = Object().Components();
    const auto comesLater = [&](const UiPart* other) {
        const auto isEither = [&](const auto& component) {
            return component.get() == other || component.get() == &part;
        };
        // Whichever of the two is found first comes first. If B joins where A and C are listed, C
        // is the first to come later, and B goes in before it.
        return std::find_if(components.begin(), components.end(), isEither)->get() == &part;
    };
    _parts.insert(std::find_if(_parts.begin(), _parts.end(), comesLater), &part);
    const Role role = part.GetRole();
    // OTHER has no slot: _byRole holds eight, and its number is 8.
    if (role == Role::OTHER) return;
    UiPart*& place = _byRole[static_cast<std::size_t>(role)];
    // The first to join holds the role; further ones wait in _parts until it leaves.
    if (!place) place = &part;
    AskForLayout();
}

void UiRect::Leave(UiPart& part) {
    std::erase(_parts, &part);
    const Role role = part.GetRole();
    if (role == Role::OTHER) return;
    UiPart*& place = _byRole[static_cast<std::size_t>(role)];
    // One that did not hold the role leaves without any effect on the layout.
    if (place != &part) return;
    const auto next =
        std::find_if(_parts.begin(), _parts.end(), [&](const UiPart* other) { return other->GetRole() == role; });
    // The next in component order takes over; the leaving part is already off the list and cannot
    // be found again.
    place = next == _parts.end() ? nullptr : *next;
    AskForLayout();
}
