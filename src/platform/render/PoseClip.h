#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/render/Figure.h"

/// A movement of a figure: keys for each joint, eased from one to the next.
class PoseClip {
public:
    static PoseClip Read(const Json& file, const Figure& figure);
    /// All clips of a file, by name.
    static std::map<std::string, PoseClip, std::less<>> ReadAll(const Json& file, const Figure& figure);

    float Length() const { return _length; }
    bool IsLooping() const { return _isLooping; }
    /// Joints without keys keep the turn that the pose has. Before its start a looping clip goes on backwards.
    void Apply(float seconds, FigurePose& pose) const;

private:
    struct Key {
        float at;
        Vec3 value;
    };
    struct Track {
        /// -1 moves the whole figure.
        int joint;
        std::vector<Key> keys;
    };
    static Vec3 ValueAt(const std::vector<Key>& keys, float seconds);

    float _length = 0;
    bool _isLooping = false;
    std::vector<Track> _tracks;
};
