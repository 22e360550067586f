#pragma once

#include <array>
#include <memory>

#include "platform/base/Maths.h"

namespace render {
class GlProgram;
}

/// What paints the elements. A graphics card takes all of them in one call, with one program for everything. Where the
/// main processor does its work, each pixel would go through every line of that, so there is one for each kind of
/// element, for those that are large.
class PainterPrograms {
public:
    PainterPrograms();
    ~PainterPrograms();

    /// PLAIN shapes have neither outline, crescent nor shadow.
    enum Work { SHAPE, RING, LETTER, EMOJI, FLAT_ICON, PLAIN, ALL };
    bool IsSplit() const { return _isSplit; }
    void Use(Work work, Vec2 viewport);

private:
    bool _isSplit;
    std::array<std::unique_ptr<render::GlProgram>, ALL + 1> _programs;
};
