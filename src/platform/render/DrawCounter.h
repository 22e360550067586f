#pragma once

#include <epoxy/gl.h>

#include <array>
#include <cstddef>

namespace render {

/// Is told of every draw call of the world.
///
/// Without a graphics card the calling thread sorts the triangles and other threads paint them. Handing them over in
/// portions lets both work at once, and waiting for old portions bounds the memory that sorted triangles take.
class DrawCounter {
public:
    DrawCounter();
    ~DrawCounter();
    DrawCounter(const DrawCounter&) = delete;
    DrawCounter& operator=(const DrawCounter&) = delete;

    void Count(std::size_t triangles);
    /// Both since they were last taken.
    int TakeCalls();
    std::size_t TakeTriangles();

private:
    void HandOver();

    const bool _isOnProcessor;
    int _calls = 0;
    std::size_t _triangles = 0, _trianglesNotHandedOver = 0;
    /// The portions that may still be being painted, the oldest first.
    std::array<GLsync, 2> _portions{};
};

}  // namespace render
