/*
 * Reads a skeleton of named joints from JSON and turns a pose into one matrix per joint. Read
 * stores parents before their children, and Place relies on that order to finish in a single pass.
 */
#include "platform/render/Figure.h"

#include "platform/io/Json.h"

int Figure::Find(std::string_view name) const {
    for (std::size_t i = 0; i < joints.size(); ++i) {
        if (joints[i].name == name) return static_cast<int>(i);
    }
    return -1;
}

Figure Figure::Read(const Json& file) {
    Figure figure;
    for (const Json& name : file["order"].Elements()) {
        // Place writes into arrays of MAX_JOINTS entries, so further joints are dropped.
        if (figure.joints.size() == MAX_JOINTS) break;
        Joint joint{.name = name.AsText()};
        // Searches only the joints read so far, so a parent's index is below its child's. A parent
        // that is listed later is not found, and the joint becomes a root.
        joint.parent = figure.Find(file["parent"][joint.name].AsText());
        const Json rest = file["rest"][joint.name];
        for (int i = 0; i < 3; ++i) joint.rest[i] = rest[i].AsFloat();
        // Rest places share one space, offsets are relative: a parent at height 1.0 and a child at
        // 1.4 give 0.4.
        joint.offset =
            joint.parent < 0 ? joint.rest : joint.rest - figure.joints[static_cast<std::size_t>(joint.parent)].rest;
        figure.joints.push_back(std::move(joint));
    }
    return figure;
}

void FigurePose::Place(const Figure& figure, const Mat4& object, std::array<Mat4, Figure::MAX_JOINTS>& joints) const {
    for (std::size_t i = 0; i < figure.joints.size(); ++i) {
        const Figure::Joint& joint = figure.joints[i];
        const bool isRoot = joint.parent < 0;
        const Mat4& above = isRoot ? object : joints[static_cast<std::size_t>(joint.parent)];
        // Only a joint named "body" directly below a root is scaled, but everything under it
        // inherits the scale through the matrices.
        const Vec3 scale =
            !isRoot && figure.joints[static_cast<std::size_t>(joint.parent)].parent < 0 && joint.name == "body"
                ? bodyScale
                : Vec3(1);
        joints[i] = above * Placement(isRoot ? joint.offset + shift : joint.offset, turns[i], scale);
    }
}

Mat4 Placement(Vec3 position, Quat rotation, Vec3 scale) {
    const Mat3 turn = glm::mat3_cast(rotation);
    // Scaling the columns of the turn applies scale first, then rotation, then position: with
    // scale 2 and no turn, x = 1 at position 5 lands at 7.
    return {Vec4(turn[0] * scale.x, 0), Vec4(turn[1] * scale.y, 0), Vec4(turn[2] * scale.z, 0), Vec4(position, 1)};
}
