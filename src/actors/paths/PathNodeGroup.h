#pragma once

#include <memory>
#include <vector>

#include "actors/paths/PathNode.h"
#include "platform/object/Component.h"

namespace TovixActor {

/// A network of waypoints that moves with its object. Nodes are known by their places in its list.
class PathNodeGroup : public Component {
public:
    int GetNodeCount() const { return static_cast<int>(_pathNodes.size()); }
    /// Null when there is no such node.
    std::shared_ptr<PathNode> GetNode(int index) const;
    std::shared_ptr<PathNode> GetNearestNode(Vec3 pos) const;
    /// The one that was flagged when the group was created, else the first.
    std::shared_ptr<PathNode> GetHeadNode() const { return GetNode(_headNodeIndex); }
    bool HasHeadNode() const;
    /// Only moves the flag: it counts from the next creation on, such as that of a copy.
    void SetHeadNode(int node);

    /// At a position in the world.
    std::shared_ptr<PathNode> MakeNode(Vec3 pos, Vec3 forward);
    /// The one that exists, or a new one; null when there is no node to start from.
    std::shared_ptr<NodeLink> MakeLink(int linkFrom, int linkTo);
    /// With all links to it.
    void RemoveNode(int index);

protected:
    void OnCreate() override;
    virtual std::shared_ptr<PathNode> CreateNodeForProject() { return std::make_shared<PathNode>(); }

private:
    std::vector<std::shared_ptr<PathNode>> _pathNodes;
    int _headNodeIndex = 0;

    FIELDS(Component, _pathNodes)
};

}  // namespace TovixActor
