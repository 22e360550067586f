#pragma once

#include <cmath>
#include <string_view>
#include <vector>

#include "platform/animation/Clip.h"
#include "platform/object/SceneObject.h"

/// A clip together with what it moves below one object.
class BoundClip {
public:
    /// What the clip names and the object does not have is an error line; the rest moves.
    BoundClip(const Clip& clip, SceneObject& object);

    const Clip& GetClip() const { return *_clip; }
    /// Brings everything to where it is so many seconds after the start. A share below 1 goes only that part of the way
    /// from where things are now, for blending. What has its value already is left alone.
    void Show(float seconds, float share = 1) const;
    /// Calls the events after one moment and up to another, each counted on through all passes of a loop. It stops, and
    /// answers false, as soon as the test does.
    template <class F>
    bool CallEvents(double after, double upTo, F&& goesOn) const {
        // An event may take this away.
        const Ref<const Clip> clip = _clip;
        const Ref<SceneObject> object = _object;
        const double length = clip->loop ? clip->length : 0;
        for (double pass = length > 0 ? std::floor(std::max(after, 0.0) / length) * length : 0; pass <= upTo;
             pass += length) {
            for (const Clip::Event& event : clip->events) {
                if (pass + event.at <= after || pass + event.at > upTo) continue;
                Clip::Call(event, *object);
                if (!goesOn()) return false;
            }
            if (length <= 0) break;
        }
        return true;
    }

private:
    enum class Kind { PLACE, TURN, SCALE, ACTIVE, FIELD };
    struct Target {
        const WideCurve* curve;
        Ref<SceneObject> object;
        Kind kind = Kind::FIELD;
        Ref<Component> component;
        const FieldInfo* field = nullptr;
        /// The numbers of the value that move.
        int first = 0, count = 0;
    };
    static bool Find(std::string_view name, SceneObject& object, Target& target);
    static bool FindProperty(std::string_view name, Target& target);
    static void Move(const Target& target, Vec4 value, float share);
    static bool MoveField(const Target& target, Vec4 value, float share);

    Ref<const Clip> _clip;
    Ref<SceneObject> _object;
    std::vector<Target> _targets;
};
