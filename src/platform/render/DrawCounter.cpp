/*
 * Counts draw calls and triangles, and when drawing runs on the processor, cuts the stream of
 * commands into portions with fences. Count triggers HandOver once enough triangles have gathered;
 * the totals for TakeCalls and TakeTriangles run on regardless.
 */
#include "platform/render/DrawCounter.h"

#include <algorithm>
#include <utility>

#include "platform/render/GlProgram.h"

namespace render {

namespace {
constexpr std::size_t TRIANGLES_IN_A_PORTION = 20'000;
constexpr GLuint64 LONGEST_WAIT_NANOSECONDS = 1'000'000'000;
}  // namespace

DrawCounter::DrawCounter() : _isOnProcessor(GlProgram::RunOnProcessor()) {}

DrawCounter::~DrawCounter() {
    for (const GLsync portion : _portions) glDeleteSync(portion);
}

void DrawCounter::Count(std::size_t triangles) {
    ++_calls;
    _triangles += triangles;
    _trianglesNotHandedOver += triangles;
    if (_isOnProcessor && _trianglesNotHandedOver >= TRIANGLES_IN_A_PORTION) HandOver();
}

int DrawCounter::TakeCalls() { return std::exchange(_calls, 0); }
std::size_t DrawCounter::TakeTriangles() { return std::exchange(_triangles, 0); }

void DrawCounter::HandOver() {
    _trianglesNotHandedOver = 0;
    // Empty for the first two portions; the third is the first to wait, for portion one.
    const GLsync oldest = _portions.front();
    std::shift_left(_portions.begin(), _portions.end(), 1);
    _portions.back() = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    // Without the flush the commands and their fence could stay queued, and the later wait, which
    // passes no flush flag, might run to its time limit.
    glFlush();
    if (!oldest) return;
    glClientWaitSync(oldest, 0, LONGEST_WAIT_NANOSECONDS);
    glDeleteSync(oldest);
}

}  // namespace render
