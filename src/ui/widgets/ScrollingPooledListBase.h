#pragma once

#include <optional>
#include <vector>

#include "platform/object/Component.h"

class PrefabPool;
class ScrollView;
class UiRect;

namespace TovixEngine {

/// A list of any length, of which only the elements in and near the view exist: copies of one template, lent by a pool.
/// Scrolling never makes or destroys an object.
///
/// It builds whatever the file leaves out: scroll view, content and pool. It does not watch its owner.
class ScrollingPooledListBase : public Component {
public:
    /// Fills the elements as they come into view.
    class IOwner {
    public:
        virtual ~IOwner() = default;
        virtual int _pElementCount() const = 0;
        virtual void InitialiseElementUI(SceneObject& element, int index) = 0;
        virtual void UninitialiseElementUI(SceneObject& element, int index) = 0;
    };

    /// After the scroll view has moved, so that no frame shows a gap.
    static constexpr int LATE_ORDER = 1;

    Ref<ScrollView> _pScrollRect() const { return _scrollRect; }
    /// For the owner to call.
    void OnElementCountChanged();
    /// Along the scroll axis. Elements that are shown keep their places.
    void SetListElementSize(float size);
    void SetViewportSize(float size);
    // The window of elements that exist: its first index, and how many it should hold.
    void SetActiveFirst(int index);
    void SetActiveCountTarget(int count);
    /// Hands all elements back. They come again when the window changes.
    void DestroyAllActiveElementUIs();

    void OnCreate() override;
    void OnEnable() override;
    void OnLateUpdate() override;

protected:
    enum class Axis { HORIZONTAL, VERTICAL };
    virtual Axis _pScrollAxis() const = 0;

private:
    struct Padding {
        int left = 0, right = 0, top = 0, bottom = 0;
        RECORD(left, right, top, bottom)
    };
    struct ActiveElementUI {
        Ref<SceneObject> _go;
        int _idx;
        bool IsFree() const { return _idx < 0; }
    };
    static constexpr ActiveElementUI NULL_ACTIVE_ELEMENT_UI{nullptr, -1};

    bool IsVertical() const { return _pScrollAxis() == Axis::VERTICAL; }
    float LengthOf(const UiRect& rect) const;
    /// From one element to the next.
    float Stride() const { return _listElementSize + _listElementSpacing; }

    void BuildStructure();
    void BuildContent();
    void BuildPool();
    void ShowElement(SceneObject& element);
    void HideElement(SceneObject& element);

    void RefreshViewportSize();
    void RefreshContentSize();
    void RefreshActiveFirst();
    void RefreshActiveCountTarget();
    void RefreshActiveAllocation();
    void AllocateWindow();
    void CreateElement(int index);
    void PlaceElement(UiRect& element, int index) const;
    void DestroyElement(ActiveElementUI& slot);
    void RemoveFreeSlots();

    /// The object with the component that is the IOwner.
    Ref<SceneObject> _owner;
    /// Its length along the axis is that of every element.
    Ref<SceneObject> _listElementUIPrefab;
    /// Must cover the window, or elements are missing.
    int _listElementUIPoolSize = 0;
    Padding _listPadding;
    float _listElementSpacing = 0;
    /// So many more elements exist beyond each end of the view.
    int _listElementAllocPadding = 0;
    Ref<UiRect> _scrollRectTrans;
    Ref<UiRect> _contentTrans;
    Ref<ScrollView> _scrollRect;
    Ref<PrefabPool> _listElementUIPool;

    Ref<IOwner> _ownerInt;
    /// None until the list is built.
    std::optional<std::vector<ActiveElementUI>> _activeElementUIs;
    float _viewportSize = 0;
    float _listElementSize = 0;
    int _activeElementFirst = 0;
    int _activeElementCountTarget = 0;
    bool _isAllocating = false;
    bool _isAllocationStale = false;

    FIELDS(Component, _owner, _listElementUIPrefab, _listElementUIPoolSize, _listPadding, _listElementSpacing,
           _listElementAllocPadding, _scrollRectTrans, _contentTrans, _scrollRect, _listElementUIPool)
};

}  // namespace TovixEngine
