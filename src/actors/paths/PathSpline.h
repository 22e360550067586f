#pragma once

#include <array>
#include <string>
#include <utility>
#include <vector>

#include "actors/behaviours/BehaviourKinds.h"
#include "platform/base/Enum.h"
#include "platform/input/RayCast.h"
#include "platform/object/Component.h"

namespace TovixActor {

class PathNodeGroup;

/// A tool for laying out paths: a chain of cubic curves along which it plots a group of nodes. It does nothing by
/// itself.
///
/// Points 0, 3, 6 and so on are anchors, which lie on the curve; the two between each pair are their handles.
class PathSpline : public Component {
public:
    /// How the two handles of an anchor follow each other: not at all, in one line, or in one line and equally far.
    MEMBER_ENUM(ePointControlMode, FREE, ALIGNED, MIRRORED)

    static constexpr std::array<Vec3, 4> DEFAULT_START_POINTS{Vec3(1, 0, 0), Vec3(2, 0, 0), Vec3(3, 0, 0),
                                                              Vec3(4, 0, 0)};
    static constexpr float DIST_CHECK_STEP = 0.01f;
    static constexpr float DIST_RAYCAST = 1000;
    static constexpr float DIST_RAYCAST_OFFSET = 500;
    static constexpr char DEFAULT_NODE_GROUP_CLASS_NAME[] = "PathNodeGroup";
    static constexpr char NODE_GROUP_NAME_PREFIX[] = "PathNodeGroup_";
    static constexpr char DEBUG_LOG_PREFIX[] = "TovixZelkInterface - ";

    // ---- shape, in the object's own space

    int _pControlPointCount() const { return static_cast<int>(_points.size()); }
    int _pCurveCount() const { return _points.empty() ? 0 : (_pControlPointCount() - 1) / POINTS_PER_CURVE; }
    Vec3 GetControlPoint(int index) const { return HasPoint(index) ? _points[index] : Vec3(0); }
    /// An anchor takes its handles along.
    void SetControlPoint(int index, Vec3 point);
    /// Of the anchor that the point belongs to.
    ePointControlMode GetControlPointMode(int index) const;
    void SetControlPointMode(int index, ePointControlMode mode);
    bool _pLoop() const { return _loop; }
    /// Closing moves the last anchor onto the first.
    void _pLoop(bool value);
    void AddCurve();
    /// Back to one straight curve.
    void Reset();
    /// Drops or lifts all points to their height above the ground.
    void WrapToFloor();

    // ---- along it, from 0 to 1, in the world; zero while it has no curve

    Vec3 GetPoint(float parametric) const;
    Vec3 GetVelocity(float parametric) const;
    Vec3 GetDirection(float parametric) const { return Normalised(GetVelocity(parametric)); }

    // ---- nodes

    /// Replaces the group that it plotted last.
    void PlotNodes();
    void DeleteNodes();
    /// Measures, and works out how many nodes fit.
    void CalculateTotalLength();
    /// Only measures.
    void CalculateTotalNodesToMake();
    Ref<PathNodeGroup> _pNodeGroup() const { return _nodeGroup; }

    bool _pTwoWay() const { return _twoWay; }
    void _pTwoWay(bool value) { _twoWay = value; }
    /// NONE leaves the links as they are made.
    eBehaviourCore _pNodeTraverseBehaveDefault() const { return _traverseNodeBehaveDefault; }
    void _pNodeTraverseBehaveDefault(eBehaviourCore value) { _traverseNodeBehaveDefault = value; }
    float _pNodeSpacing() const { return _nodeSpacing; }
    void _pNodeSpacing(float value) { _nodeSpacing = value; }
    float _pHeightOffFloor() const { return _heightOffFloor; }
    void _pHeightOffFloor(float value) { _heightOffFloor = value; }
    const std::string& _pNodeGroupClassName() const { return _nodeGroupClassName; }
    void _pNodeGroupClassName(std::string value) { _nodeGroupClassName = std::move(value); }
    const LayerMask& _pGroundLayers() const { return _groundLayers; }
    void _pGroundLayers(LayerMask value) { _groundLayers = std::move(value); }

private:
    static constexpr int POINTS_PER_CURVE = 3;

    /// A place on one of the curves.
    struct CurvePlace {
        const Vec3* points;
        float t;
    };

    static int AnchorOf(int index) { return (index + 1) / POINTS_PER_CURVE; }
    bool HasPoint(int index) const { return index >= 0 && index < _pControlPointCount(); }
    int LastPoint() const { return _pControlPointCount() - 1; }
    void GiveEveryAnchorAMode();
    void MoveWithAnchor(int index, Vec3 point);
    void EnforceMode(int index);
    CurvePlace Locate(float parametric) const;
    void MeasureLength();
    Ref<PathNodeGroup> MakeNodeGroup();
    void LinkNodes(int from, int to);

    std::vector<Vec3> _points;
    /// One for each anchor; those that a file leaves out are free.
    std::vector<ePointControlMode> _modes;
    eBehaviourCore _traverseNodeBehaveDefault = eBehaviourCore::NONE;
    bool _loop = false;
    bool _twoWay = false;
    float _nodeSpacing = 0;
    float _heightOffFloor = 0;
    std::string _nodeGroupClassName;
    LayerMask _groundLayers;
    Ref<PathNodeGroup> _nodeGroup;
    int _nodesToPlace = 0;
    float _length = 0;

    FIELDS(Component, _points, _modes, _traverseNodeBehaveDefault, _loop, _twoWay, _nodeSpacing, _heightOffFloor,
           _nodeGroupClassName, _groundLayers, _nodeGroup)
    HANDLERS(PlotNodes, DeleteNodes, WrapToFloor)
};

}  // namespace TovixActor
