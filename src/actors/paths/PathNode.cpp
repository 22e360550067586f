#include "actors/paths/PathNode.h"

#include <limits>

#include "actors/paths/PathNodeGroup.h"
#include "platform/base/Random.h"
#include "platform/object/SceneObject.h"

namespace TovixActor {

Vec3 PathNode::_pWorldPos() const { return _group ? _group->Object().ToWorld(_position) : _position; }

float PathNode::GetSqrDist(Vec3 pos) const { return glm::length2(_pWorldPos() - pos); }

std::shared_ptr<PathNode> PathNode::GetLinkNode(int i) const {
    if (!_group || i < 0 || i >= GetLinkCount() || !_nodeLinkData[i]) return nullptr;
    return _group->GetNode(_nodeLinkData[i]->_linkToNodeId);
}

std::shared_ptr<PathNode> PathNode::GetRandomNextNode(bool allowBacklinks, const PathNode* previousNode) const {
    std::shared_ptr<NodeLink> link;
    return GetRandomNextNodeWithLink(allowBacklinks, previousNode, link);
}

std::shared_ptr<PathNode> PathNode::GetRandomNextNodeWithLink(bool allowBacklinks, const PathNode* previousNode,
                                                              std::shared_ptr<NodeLink>& link) const {
    const int chosen = ChooseRandomLink(allowBacklinks ? nullptr : previousNode);
    link = chosen == NO_LINK ? nullptr : _nodeLinkData[chosen];
    return GetLinkNode(chosen);
}

int PathNode::ChooseRandomLink(const PathNode* avoided) const {
    const int count = GetLinkCount();
    if (count == 0) return NO_LINK;
    const int drawn = Random::Range(0, count - 1);
    if (!avoided || GetLinkNode(drawn).get() != avoided) return drawn;
    if (count == 1) return NO_LINK;
    for (int step = 1; step <= count; ++step) {
        const int other = (drawn + step) % count;
        if (GetLinkNode(other)) return other;
    }
    return NO_LINK;
}

std::shared_ptr<PathNode> PathNode::GetNodeAndLinkNearestToDirection(bool allowBacklinks, const PathNode* previousNode,
                                                                     Vec3 direction,
                                                                     std::shared_ptr<NodeLink>& link) const {
    link = nullptr;
    std::shared_ptr<PathNode> best;
    float bestAngle = std::numeric_limits<float>::infinity();
    for (int i = 0; i < GetLinkCount(); ++i) {
        const std::shared_ptr<PathNode> node = GetLinkNode(i);
        if (!node || (!allowBacklinks && node.get() == previousNode)) continue;
        const float angle = AngleBetween(direction, Normalised(node->_pWorldPos() - _pWorldPos()));
        if (angle < bestAngle) {
            bestAngle = angle;
            best = node;
            link = _nodeLinkData[i];
        }
    }
    return best;
}

}  // namespace TovixActor
