#pragma once

#include "platform/input/Input.h"
#include "platform/object/Component.h"

/// Where the pointer hooks get their touches from, once it is given to Pointers: the real ones, unless overridden.
class TouchSource : public Component {
public:
    virtual int TouchCount() { return static_cast<int>(Input::Touches().size()); }
    virtual Touch GetTouch(int index) { return Input::Touches().at(static_cast<std::size_t>(index)); }
};
