/*
 * Takes over an object's world place and rotation as they are at the call, and prints a pose as
 * its three axes followed by its position.
 */
#include "toolbox/geometry/SimpleTransform.h"

#include <fmt/format.h>

#include "platform/object/SceneObject.h"
#include "toolbox/geometry/VectorParts.h"

SimpleTransform::SimpleTransform(const SceneObject& transform)
    : SimpleTransform(transform.Position(), transform.Rotation()) {}

std::string SimpleTransform::ToString() const {
    using VectorParts::ToString;
    return fmt::format("[{0},{1},{2},{3}]", ToString(right()), ToString(up()), ToString(forward()),
                       ToString(_position));
}
