#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Maths.h"

class Json;

/// The joints of a person. Each hangs on an earlier one.
struct Figure {
    static constexpr int MAX_JOINTS = 16;
    struct Joint {
        std::string name;
        /// -1 for the root.
        int parent = -1;
        /// From the figure's foot, at rest.
        Vec3 rest{0};
        /// From the parent joint.
        Vec3 offset{0};
    };
    std::vector<Joint> joints;

    /// -1 when there is none.
    int Find(std::string_view name) const;
    static Figure Read(const Json& file);
};

/// How a figure holds itself: a turn for each joint, in the order of the figure, and a shift of the whole.
struct FigurePose {
    std::array<Quat, Figure::MAX_JOINTS> turns;
    Vec3 shift{0};
    /// Width, height, depth of body, head and arms; squashes and stretches.
    Vec3 bodyScale{1};

    FigurePose() { turns.fill(NO_TURN); }
    /// Places every joint, below the matrix of the figure's object.
    void Place(const Figure& figure, const Mat4& object, std::array<Mat4, Figure::MAX_JOINTS>& joints) const;
};

/// A matrix that scales, turns, then moves.
Mat4 Placement(Vec3 position, Quat rotation, Vec3 scale = Vec3(1));
inline Mat4 Placement(Vec3 position, Vec3 degrees, Vec3 scale = Vec3(1)) {
    return Placement(position, FromEuler(degrees), scale);
}
