#include "actors/paths/PathNodeGroup.h"

#include <algorithm>

#include "platform/object/Registration.h"
#include "platform/object/SharedValue.h"

namespace TovixActor {

REGISTER(PathNodeGroup)

void PathNodeGroup::OnCreate() {
    Component::OnCreate();
    _headNodeIndex = 0;
    for (int i = 0; i < GetNodeCount(); ++i) {
        // A mistake in a file leaves the rest of a list unread.
        if (!_pathNodes[i]) _pathNodes[i] = CreateNodeForProject();
        PathNode& node = *_pathNodes[i];
        std::erase(node._nodeLinkData, nullptr);
        node.SetPathNodeGroup(*this);
        if (node._isHeadNode) _headNodeIndex = i;
    }
}

std::shared_ptr<PathNode> PathNodeGroup::GetNode(int index) const {
    return index >= 0 && index < GetNodeCount() ? _pathNodes[index] : nullptr;
}

std::shared_ptr<PathNode> PathNodeGroup::GetNearestNode(Vec3 pos) const {
    if (_pathNodes.empty()) return nullptr;
    return *std::ranges::min_element(_pathNodes, {}, [pos](const auto& node) { return node->GetSqrDist(pos); });
}

bool PathNodeGroup::HasHeadNode() const { return std::ranges::any_of(_pathNodes, &PathNode::_isHeadNode); }

void PathNodeGroup::SetHeadNode(int node) {
    for (int i = 0; i < GetNodeCount(); ++i) _pathNodes[i]->_isHeadNode = i == node;
}

std::shared_ptr<PathNode> PathNodeGroup::MakeNode(Vec3 pos, Vec3 forward) {
    const std::shared_ptr<PathNode> node = CreateNodeForProject();
    node->_position = Object().ToLocal(pos);
    node->_forward = forward;
    node->SetPathNodeGroup(*this);
    node->_nodeIndex = GetNodeCount();
    node->_isHeadNode = _pathNodes.empty();
    _pathNodes.push_back(node);
    return node;
}

std::shared_ptr<NodeLink> PathNodeGroup::MakeLink(int linkFrom, int linkTo) {
    const std::shared_ptr<PathNode> node = GetNode(linkFrom);
    if (!node) return nullptr;
    auto& links = node->_nodeLinkData;
    const auto existing = std::ranges::find(links, linkTo, &NodeLink::_linkToNodeId);
    if (existing != links.end()) return *existing;
    return links.emplace_back(std::make_shared<NodeLink>(NodeLink{._linkToNodeId = linkTo}));
}

void PathNodeGroup::RemoveNode(int index) {
    if (!GetNode(index)) return;
    _pathNodes[index]->_nodeLinkData.clear();
    _pathNodes.erase(_pathNodes.begin() + index);
    for (const std::shared_ptr<PathNode>& node : _pathNodes) {
        std::erase_if(node->_nodeLinkData, [index](const auto& link) { return link->_linkToNodeId == index; });
        for (const std::shared_ptr<NodeLink>& link : node->_nodeLinkData) {
            if (link->_linkToNodeId > index) --link->_linkToNodeId;
        }
    }
}

}  // namespace TovixActor
