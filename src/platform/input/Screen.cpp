#include "platform/input/Screen.h"

#include <utility>

#include "platform/base/PerRun.h"

namespace {
struct ScreenState {
    Vec2 size{540, 960};
    Rect safeArea{0, 0, 540, 960};
    int version = 1;
    std::optional<Vec2> requestedSize;
};
PerRun<ScreenState> screen;
}  // namespace

Vec2 Screen::Size() { return screen->size; }
Rect Screen::SafeArea() { return screen->safeArea; }
int Screen::Version() { return screen->version; }

void Screen::RequestSize(Vec2 size) {
    screen->requestedSize = size;
    Set(size);
}

std::optional<Vec2> Screen::TakeRequestedSize() { return std::exchange(screen->requestedSize, std::nullopt); }

void Screen::Set(Vec2 size) { Set(size, {0, 0, size.x, size.y}); }

void Screen::Set(Vec2 size, Rect safeArea) {
    ScreenState& state = *screen;
    if (state.size == size && state.safeArea == safeArea) return;
    state.size = size;
    state.safeArea = safeArea;
    ++state.version;
}
