#include "ui/widgets/ScrollingPooledListBase.h"

#include <algorithm>
#include <limits>
#include <stdexcept>
#include <utility>

#include "core/helpers/SceneObjectExtensions.h"
#include "core/pools/PrefabPool.h"
#include "platform/object/Registration.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Mask.h"
#include "platform/ui/ScrollView.h"
#include "ui/widgets/HorizontalScrollingPooledList.h"
#include "ui/widgets/VerticalScrollingPooledList.h"

namespace TovixEngine {

REGISTER(ScrollingPooledListBase)
REGISTER(VerticalScrollingPooledList)
REGISTER(HorizontalScrollingPooledList)

namespace {
constexpr Vec2 VECTOR2_CENTRE{0.5f, 0.5f};
constexpr Vec2 VECTOR2_BOTTOM_LEFT{0, 0};
constexpr Vec2 VECTOR2_LEFT{0, 0.5f};
constexpr Vec2 VECTOR2_TOP_LEFT{0, 1};
constexpr Vec2 VECTOR2_TOP{0.5f, 1};
constexpr Vec2 VECTOR2_TOP_RIGHT{1, 1};

UiRect& MakeAnchoredChild(const char* name, SceneObject& parent, Vec2 pivot, Vec2 anchorMin, Vec2 anchorMax) {
    UiRect& rect = SceneObject::Make(name, &parent).Add<UiRect>();
    rect.SetPivot(pivot);
    rect.SetAnchors(anchorMin, anchorMax);
    rect.SetOffsets(Vec2(0), Vec2(0));
    return rect;
}

/// Through its own canvas where it has one: that runs no hooks below it.
void SetElementShown(SceneObject& element, bool isShown) {
    if (const Ref<Canvas> canvas = element.Get<Canvas>()) {
        canvas->SetEnabled(isShown);
    } else {
        element.SetActive(isShown);
    }
}
}  // namespace

// ---- building

void ScrollingPooledListBase::OnCreate() {
    Component::OnCreate();
    if (_owner) _ownerInt = _owner->Get<IOwner>();
    BuildStructure();
    if (!_listElementUIPool) BuildPool();
    if (!_listElementUIPool->_pIsInitialised()) _listElementUIPool->Initialize();
    SetListElementSize(LengthOf(*_listElementUIPrefab->Get<UiRect>()));
    _activeElementUIs.emplace();
}

void ScrollingPooledListBase::BuildStructure() {
    if (!_scrollRectTrans) {
        _scrollRectTrans =
            MakeAnchoredChild("ScrollRect", Object(), VECTOR2_CENTRE, VECTOR2_BOTTOM_LEFT, VECTOR2_TOP_RIGHT);
    }
    if (!_contentTrans) BuildContent();
    if (!_scrollRect) {
        _scrollRect = _scrollRectTrans->Object().Add<ScrollView>();
        _scrollRect->SetVertical(IsVertical());
        _scrollRect->SetHorizontal(!IsVertical());
    }
    _scrollRect->SetViewport(_scrollRectTrans);
    _scrollRect->SetContent(_contentTrans);
    Extensions::EnsureComponent<Mask>(*_scrollRectTrans);
}

void ScrollingPooledListBase::BuildContent() {
    SceneObject& view = _scrollRectTrans->Object();
    _contentTrans = IsVertical()
                        ? MakeAnchoredChild("Content", view, VECTOR2_TOP, VECTOR2_TOP_LEFT, VECTOR2_TOP_RIGHT)
                        : MakeAnchoredChild("Content", view, VECTOR2_LEFT, VECTOR2_BOTTOM_LEFT, VECTOR2_TOP_LEFT);
    // Unseen: it takes the touches between the elements.
    _contentTrans->Object().Add<Image>().SetAlpha(0);
}

void ScrollingPooledListBase::BuildPool() {
    if (!_contentTrans) throw std::logic_error("Must create UI structure first");
    PrefabPool& pool = SceneObject::Make("ElementPool", &Object()).Add<PrefabPool>();
    pool._initType = EInitializeType::MANUAL;
    pool._prefabs = {{_listElementUIPrefab, _listElementUIPoolSize}};
    pool._instanceName = "Element";
    pool._instanceContainerOverride = _contentTrans->Object();
    pool._isEnableDefaultInstanceStateSetting = false;
    pool._onInstantiateFailed = PrefabPool::EInstantiateFailedPolicy::FAIL;
    pool._OnSetInstanceStateAllocated.Add<&ScrollingPooledListBase::ShowElement>(*this);
    pool._OnSetInstanceStateFree.Add<&ScrollingPooledListBase::HideElement>(*this);
    _listElementUIPool = pool;
}

void ScrollingPooledListBase::ShowElement(SceneObject& element) { SetElementShown(element, true); }
void ScrollingPooledListBase::HideElement(SceneObject& element) { SetElementShown(element, false); }

float ScrollingPooledListBase::LengthOf(const UiRect& rect) const {
    return IsVertical() ? rect.Height() : rect.Width();
}

// ---- following the view

void ScrollingPooledListBase::OnEnable() {
    Component::OnEnable();
    RefreshViewportSize();
    RefreshContentSize();
    RefreshActiveFirst();
    RefreshActiveCountTarget();
    RefreshActiveAllocation();
}

void ScrollingPooledListBase::OnLateUpdate() {
    Component::OnLateUpdate();
    RefreshViewportSize();
    RefreshActiveFirst();
}

void ScrollingPooledListBase::OnElementCountChanged() {
    RefreshContentSize();
    RefreshActiveFirst();
    RefreshActiveAllocation();
}

void ScrollingPooledListBase::SetListElementSize(float size) {
    if (std::exchange(_listElementSize, size) == size) return;
    RefreshContentSize();
    RefreshActiveCountTarget();
}

void ScrollingPooledListBase::SetViewportSize(float size) {
    if (std::exchange(_viewportSize, size) != size) RefreshActiveCountTarget();
}

void ScrollingPooledListBase::SetActiveFirst(int index) {
    if (!_ownerInt) return;
    const int first = std::min(std::max(index, 0), _ownerInt->_pElementCount() - 1);
    if (std::exchange(_activeElementFirst, first) != first) RefreshActiveAllocation();
}

void ScrollingPooledListBase::SetActiveCountTarget(int count) {
    const int target = std::max(count, 0);
    if (std::exchange(_activeElementCountTarget, target) != target) RefreshActiveAllocation();
}

void ScrollingPooledListBase::RefreshViewportSize() { SetViewportSize(LengthOf(*_scrollRectTrans)); }

void ScrollingPooledListBase::RefreshContentSize() {
    if (!_ownerInt || _listElementSize <= 0) return;
    const int padding = IsVertical() ? _listPadding.top + _listPadding.bottom : _listPadding.left + _listPadding.right;
    const float length = Stride() * _ownerInt->_pElementCount() - _listElementSpacing + padding;
    if (IsVertical()) {
        _contentTrans->SetHeight(length);
    } else {
        _contentTrans->SetWidth(length);
    }
}

void ScrollingPooledListBase::RefreshActiveFirst() {
    if (!_ownerInt) return;
    const Vec2 position = _contentTrans->AnchoredPosition();
    const double passed = std::trunc((IsVertical() ? position.y : -position.x) / Stride());
    SetActiveFirst(SaturatingCast<int>(passed - _listElementAllocPadding));
}

void ScrollingPooledListBase::RefreshActiveCountTarget() {
    if (_listElementSize <= 0 || _viewportSize <= 0) return;
    const double inView = std::trunc(_viewportSize / Stride()) + 1;
    SetActiveCountTarget(SaturatingCast<int>(inView + 2 * _listElementAllocPadding));
}

// ---- lending

// The owner may change its count while it fills or clears an element: that is taken up when this pass is over.
void ScrollingPooledListBase::RefreshActiveAllocation() {
    _isAllocationStale = true;
    if (std::exchange(_isAllocating, true)) return;
    while (std::exchange(_isAllocationStale, false) && _ownerInt && _activeElementUIs)
        Guarded(*this, [this] { AllocateWindow(); });
    _isAllocating = false;
}

void ScrollingPooledListBase::AllocateWindow() {
    const int first = std::max(_activeElementFirst, 0);
    const int last = first + std::min(_activeElementCountTarget, _ownerInt->_pElementCount() - first) - 1;

    int lowestKept = std::numeric_limits<int>::max(), highestKept = -1;
    for (ActiveElementUI& slot : *_activeElementUIs) {
        if (slot._idx < first || slot._idx > last) {
            DestroyElement(slot);
        } else {
            lowestKept = std::min(lowestKept, slot._idx);
            highestKept = std::max(highestKept, slot._idx);
        }
    }
    for (int index = first; index <= last && index < _ownerInt->_pElementCount(); ++index) {
        if (index < lowestKept || index > highestKept) CreateElement(index);
    }
    RemoveFreeSlots();
}

void ScrollingPooledListBase::CreateElement(int index) {
    const Ref<SceneObject> element = _listElementUIPool->AllocateFromPool();
    if (!element) return;
    PlaceElement(UiRect::Of(*element), index);
    Guarded(*this, [&] { _ownerInt->InitialiseElementUI(*element, index); });
    const auto free = std::ranges::find_if(*_activeElementUIs, &ActiveElementUI::IsFree);
    if (free == _activeElementUIs->end()) {
        _activeElementUIs->push_back({element, index});
    } else {
        *free = {element, index};
    }
}

void ScrollingPooledListBase::PlaceElement(UiRect& element, int index) const {
    // Back into the plane of the list: a pool makes its copies somewhere else.
    element.Object().SetLocalPosition(Vec3(0));
    const auto [left, right, top, bottom] = _listPadding;
    element.SetAnchors(IsVertical() ? VECTOR2_TOP_LEFT : VECTOR2_BOTTOM_LEFT,
                       IsVertical() ? VECTOR2_TOP_RIGHT : VECTOR2_TOP_LEFT);
    element.SetOffsets({left, bottom}, {-right, -top});
    element.SetInsetAndSize(IsVertical() ? UiRect::Edge::TOP : UiRect::Edge::LEFT,
                            Stride() * index + (IsVertical() ? top : left), _listElementSize);
}

void ScrollingPooledListBase::DestroyElement(ActiveElementUI& slot) {
    const ActiveElementUI leaving = std::exchange(slot, NULL_ACTIVE_ELEMENT_UI);
    if (!leaving._go) return;
    if (_ownerInt) Guarded(*this, [&] { _ownerInt->UninitialiseElementUI(*leaving._go, leaving._idx); });
    _listElementUIPool->ReturnToPool(*leaving._go);
}

void ScrollingPooledListBase::DestroyAllActiveElementUIs() {
    if (!_activeElementUIs) return;
    for (std::size_t i = 0; i < _activeElementUIs->size(); ++i) DestroyElement((*_activeElementUIs)[i]);
    if (!_isAllocating) RemoveFreeSlots();
}

void ScrollingPooledListBase::RemoveFreeSlots() {
    std::erase_if(*_activeElementUIs, [](const ActiveElementUI& slot) { return slot.IsFree(); });
}

}  // namespace TovixEngine
