#pragma once

#include <memory>
#include <vector>

#include "actors/behaviours/BehaviourKinds.h"
#include "platform/base/Maths.h"
#include "platform/object/ClassRegistry.h"
#include "platform/object/Ref.h"

namespace TovixActor {

class PathNodeGroup;

/// A one-way connection to another node of the same group.
struct NodeLink {
    /// The other node's place in the group's list.
    int _linkToNodeId = 0;
    eBehaviourCore _traverseLinkBehaviour = eBehaviourCore::ZCS_TRAVERS_LINK_DEFAULT;

    RECORD(_linkToNodeId, _traverseLinkBehaviour)
};

/// A waypoint. Nodes and links are shared, so that an actor on its way outlasts a change to the group.
class PathNode {
public:
    virtual ~PathNode() = default;

    Vec3 _pWorldPos() const;
    Vec3 _pWorldForward() const { return _forward; }
    float GetSqrDist(Vec3 pos) const;
    bool _pShouldStopAtNode() const { return _stopTimeMax != 0; }
    void SetPathNodeGroup(Ref<PathNodeGroup> groupRef) { _group = groupRef; }

    int GetLinkCount() const { return static_cast<int>(_nodeLinkData.size()); }
    /// Null when there is no such link, or when it leads nowhere.
    std::shared_ptr<PathNode> GetLinkNode(int i) const;
    std::shared_ptr<PathNode> GetNextNode() const { return GetLinkNode(0); }
    /// The last of several links is never drawn: it is only taken in place of one that leads back.
    std::shared_ptr<PathNode> GetRandomNextNode(bool allowBacklinks = true,
                                                const PathNode* previousNode = nullptr) const;
    std::shared_ptr<PathNode> GetRandomNextNodeWithLink(bool allowBacklinks, const PathNode* previousNode,
                                                        std::shared_ptr<NodeLink>& link) const;
    std::shared_ptr<PathNode> GetNodeAndLinkNearestToDirection(bool allowBacklinks, const PathNode* previousNode,
                                                               Vec3 direction, std::shared_ptr<NodeLink>& link) const;

    /// Where scripts begin.
    bool _isHeadNode = false;
    /// Whether a tool shows it unfolded.
    bool _foldOut = false;
    eBehaviourCore _atNodeBehaviour = eBehaviourCore::ZCS_AT_NODE_DEFAULT;
    /// Its place in the group when it was made.
    int _nodeIndex = 0;
    std::vector<int> _nodeLinks;
    float _stopTimeMin = 0;
    float _stopTimeMax = 0;
    /// In the group's own space.
    Vec3 _position{0};
    Vec3 _forward{0};
    std::vector<std::shared_ptr<NodeLink>> _nodeLinkData;

    RECORD(_isHeadNode, _foldOut, _atNodeBehaviour, _nodeIndex, _nodeLinks, _stopTimeMin, _stopTimeMax, _position,
           _forward, _nodeLinkData)

private:
    static constexpr int NO_LINK = -1;
    int ChooseRandomLink(const PathNode* avoided) const;

    Ref<PathNodeGroup> _group;
};

}  // namespace TovixActor
