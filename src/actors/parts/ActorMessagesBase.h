#pragma once

#include <string>

#include "platform/object/Component.h"

namespace TovixActor {

class ActorDataBase;
class ActorLogicBase;
class ActorVisualBase;

/// The way in for whoever wants an actor to play a move.
class ActorMessagesBase : public Component {
public:
    int _pIdActor() const;
    std::string _pNickName() const { return {}; }
    bool _pIsLocalActor() const { return true; }
    bool _pIsOnHostMachine() const { return true; }
    virtual bool _pIsSceneOwnedObject() const { return false; }

    /// Nothing happens for an actor without a movement system.
    void RequestMove(unsigned hashId, bool abortCurrentIfPoss, bool queueOtherwise);

protected:
    void OnCreate() override;
    void PlayMove(unsigned hashId, bool abortCurrentIfPoss, bool queueOtherwise);

    Ref<ActorDataBase> _actorData;
    Ref<ActorVisualBase> _actorVis;
    Ref<ActorLogicBase> _actorLogic;

    FIELDS(Component)
};

}  // namespace TovixActor
