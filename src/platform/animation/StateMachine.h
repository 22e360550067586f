#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "platform/animation/Clip.h"
#include "platform/animation/Condition.h"
#include "platform/animation/StateBehaviour.h"

/// What an animator can be doing, and what makes it change. README.md beside this tells how its file is written.
class StateMachine final : public DataAsset {
public:
    struct Transition {
        std::string to;
        Condition when;
        /// Seconds from one look to the other; else the machine's.
        std::optional<float> blend;
        RECORD(to, when, blend)
    };
    struct State {
        /// What it shows: a clip, or the movement of a figure.
        Ref<Clip> clip;
        std::string pose;
        float speed = 1;
        /// A parameter that the speed is multiplied by.
        std::string speedBy;
        /// Seconds into the clip at which it begins, and a parameter that they are multiplied by.
        float start = 0;
        std::string startBy;
        /// Nothing but a trigger takes it away before its clip has been shown once.
        bool finishes = false;
        /// The first one whose condition holds is taken.
        std::vector<Transition> next;
        std::vector<Ref<StateBehaviour>> behaviours;
        RECORD(clip, pose, speed, speedBy, start, startBy, finishes, next, behaviours)
    };

    std::string first;
    std::map<std::string, State> states;
    /// From every state, the most important one first: where the first one that holds leads to the present state, that
    /// one stays.
    std::vector<Transition> always;
    float blend = 0;

    /// Null when there is none.
    const State* Find(const std::string& name) const;
    void OnLoaded() override;

    FIELDS(DataAsset, first, states, always, blend)
};
