#pragma once

#include "platform/animation/FigureAnimator.h"
#include "platform/frame/Routine.h"
#include "platform/object/Component.h"
#include "platform/walking/PathAgent.h"

class ShowHost;

/// Somebody who goes about in the café. What he does there is a routine of the derived class.
class ShowPerson : public Component {
public:
    /// Walking, and not yet close to where he wants to be.
    bool IsUnderWay() const;
    /// Since he set off; 0 while he stays where he is.
    double SecondsOnTheWay() const;
    /// On a chair, or between it and the floor.
    bool IsOffTheFloor() const { return _isOffTheFloor; }

protected:
    /// Ends when he is about to arrive there, still at full speed.
    Routine WalkPast(Vec3 place);
    /// Ends when he stands there, looking in a direction (degrees).
    Routine WalkTo(Vec3 place, float turn);
    /// In one jump, up to a chair or down from it.
    Routine HopTo(Vec3 place, Quat turn, bool isSeat);

    /// Without a jump: he sits there already when the show begins.
    void SitAt(Vec3 place, Quat turn);

    void OnCreate() override;
    void OnUpdate() override;

    ShowHost& Host() const { return *_host; }
    FigureAnimator& Animator() const { return *_animator; }

private:
    float WalkingSpeed() const;
    void SetOff(Vec3 place);

    Ref<ShowHost> _host;
    Ref<PathAgent> _agent;
    Ref<FigureAnimator> _animator;
    /// On the floor below him.
    Ref<SceneObject> _shade;
    double _setOffAt = 0;
    bool _isWalking = false;
    bool _isOffTheFloor = false;

    FIELDS(Component, _shade)
};
