#pragma once

#include <string_view>

#include "platform/render/PoseClip.h"

/// What people can do: the movements of "look/clips.json" in the data folder.
class PoseLibrary {
public:
    /// Null, and one error line, when there is none.
    static const PoseClip* Find(std::string_view name);
};
