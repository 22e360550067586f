#pragma once

#include <memory>

namespace TovixActor {

class PathNode;
struct NodeLink;

/// How far a brain is in its path-node script. The script's behaviours hand it on to each other.
struct ZcsInfo {
    void Reset() { *this = {}; }

    bool _isOnZcs = false;
    /// The link being walked; null at a node.
    std::shared_ptr<NodeLink> _nodeLinkCurrent;
    /// The node that the actor stands at, or walks to.
    std::shared_ptr<PathNode> _pathNodeCurrent;
    std::shared_ptr<PathNode> _pathNodePrevious;
};

}  // namespace TovixActor
