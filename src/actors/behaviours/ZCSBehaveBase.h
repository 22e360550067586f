#pragma once

#include <memory>
#include <utility>

#include "actors/behaviours/BehaveBase.h"
#include "actors/behaviours/ZcsInfo.h"

namespace TovixActor {

/// The base of the behaviours that carry a path-node script. One stands at a node, one walks a link, and each replaces
/// itself with the next.
class ZCSBehaveBase : public BehaveBase {
public:
    bool _pIsZcsBehaviour() const override { return true; }
    bool _pShouldUpdate() const override { return BehaveBase::_pShouldUpdate() && _pPathNode(); }
    /// Ends the whole script.
    void Finish() override;

    const std::shared_ptr<ZcsInfo>& _pZcsInfo() const { return _zcsInfo; }
    void _pZcsInfo(std::shared_ptr<ZcsInfo> info) { _zcsInfo = std::move(info); }
    std::shared_ptr<PathNode> _pPathNode() const { return _zcsInfo ? _zcsInfo->_pathNodeCurrent : nullptr; }
    std::shared_ptr<NodeLink> _pPathNodeLink() const { return _zcsInfo ? _zcsInfo->_nodeLinkCurrent : nullptr; }

protected:
    void OnShutdown() override { _zcsInfo = nullptr; }

    /// Makes a neighbour the current node, never going straight back. False at a dead end.
    bool ChooseNextNode();
    /// After true, this behaviour is back in the pool.
    bool HandOverTo(eBehaviourCore kind);

    std::shared_ptr<ZcsInfo> _zcsInfo;
};

}  // namespace TovixActor
