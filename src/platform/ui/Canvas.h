#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/base/Enum.h"
#include "platform/ui/UiPart.h"

/// What elements are drawn on. The topmost one of a tree fills the window, or stands in the world; one further down
/// only matters when it sorts itself: it then leaves the order of the tree.
///
/// Switched off, it hides its object and all below, which stay active.
///
/// Drawn later, and pressed first, is what is on the screen, then what has the higher sorting layer, then the higher
/// order, then what comes later in the tree.
class Canvas final : public UiPart {
public:
    /// A screen canvas shows at least this much, in units, and more in a window of another shape.
    static constexpr Vec2 LEAST_SIZE{1080, 1920};
    /// So many units of a screen canvas are one metre of the world: the screen is some 5 metres high.
    static constexpr float UNITS_PER_METRE = 400;

    MEMBER_ENUM(Mode, SCREEN, WORLD)
    Mode GetMode() const { return _mode; }
    void SetMode(Mode mode);
    /// Whether what stands before a canvas in the world hides it. Others are seen through everything.
    bool IsHiddenByThings() const { return _isHiddenByThings; }

    /// Whether layer and order count; for the topmost canvas they always do. One that sorts is meant to lie on another:
    /// it keeps its size also while it has none above it, as in a pool.
    bool IsSorting() const { return _isSorting; }
    void SetSorting(bool isSorting) { _isSorting = isSorting; }
    /// One of the names in the asset "sorting-layers".
    const std::string& SortingLayer() const { return _sortingLayer; }
    void SetSortingLayer(std::string_view name);
    int SortingOrder() const { return _sortingOrder; }
    void SetSortingOrder(int order) { _sortingOrder = order; }

    /// The topmost canvas at or above this one.
    const Canvas& Root() const;
    /// The place in the world that a point of the window has on this canvas; pixels from the lower left corner. None
    /// when the canvas is seen from the side, or lies behind the camera.
    std::optional<Vec3> ToWorld(Vec2 pixels) const;
    /// Back again; the third number is the distance from the camera, below 0 behind it.
    Vec3 ToPixels(Vec3 world) const;

    Role GetRole() const override { return Role::CANVAS; }
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnFieldsChanged() override;

private:
    friend class Interface;
    void FillScreen();
    int LayerPlace() const;

    Mode _mode = Mode::SCREEN;
    bool _isHiddenByThings = false;
    bool _isSorting = false;
    std::string _sortingLayer = "Default";
    int _sortingOrder = 0;
    mutable std::optional<int> _layerPlace;

    FIELDS(UiPart, _mode, _isHiddenByThings, _isSorting, _sortingLayer, _sortingOrder)
};
