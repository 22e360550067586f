#pragma once

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <vector>

#include "platform/frame/Curve.h"
#include "platform/object/DataAsset.h"

class SceneObject;

/// A named movement of objects and of what they show: any registered number, vector or colour, places, turns and
/// scales. README.md beside this tells how its file is written.
class Clip final : public DataAsset {
public:
    struct Event {
        float at = 0;
        /// "OnHidden", "PopupView.OnHidden" or "Panel:PopupView.OnHidden": a handler of the object or of one below it.
        std::string call;
        RECORD(at, call)
    };

    /// Seconds; where the file gives none, up to its last key or event.
    float length = 0;
    bool loop = false;
    /// By what moves: "scale", "Panel:at.y", "Panel/Title:Image._colour.a".
    std::map<std::string, WideCurve> keys;
    std::vector<Event> events;

    void OnLoaded() override;
    /// Where in the clip it is, so many seconds after its start.
    float TimeAt(double passed) const {
        return static_cast<float>(loop && length > 0 ? std::fmod(passed, static_cast<double>(length))
                                                     : std::min<double>(passed, length));
    }

    /// Calls a handler of an event on an object. A missing one is an error line, and so is what it throws.
    static void Call(const Event& event, const SceneObject& object);

    FIELDS(DataAsset, length, loop, keys, events)
};
