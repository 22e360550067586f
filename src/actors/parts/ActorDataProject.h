#pragma once

#include <string>

#include "actors/parts/ActorDataBase.h"

namespace TovixActor {

class ActorLogicProject;

/// The data part of this game's actors.
class ActorDataProject : public ActorDataBase {
public:
    const std::string& _pName() const { return _name; }

protected:
    void OnCreate() override;

    std::string _name;
    std::string _prefabName;
    Ref<ActorLogicProject> _actorLogicProject;

    FIELDS(ActorDataBase, _name, _prefabName)
};

}  // namespace TovixActor
