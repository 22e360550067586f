#pragma once

#include "platform/navigation/NavigationShape.h"
#include "platform/object/Component.h"

/// A flat piece of ground that people walk on, with its middle at the object, turned and scaled with it. It counts from
/// the next scan on, and as long as it is switched on then.
class WalkingArea final : public Component {
public:
    NavigationShape Shape() const;

private:
    /// Along x and z.
    Vec2 _size{1};
    /// For those who may walk only here or there, 0 to 15.
    int _tag = 0;
    /// Gives its tag to the ground that is there already, and adds none.
    bool _isMark = false;

    FIELDS(Component, _size, _tag, _isMark)
};
