#include <benchmark/benchmark.h>

#include "platform/frame/App.h"
#include "platform/input/Screen.h"
#include "platform/render/Display.h"
#include "platform/world/WorldView.h"
#include "tests/scenes/cafe/life/ShowHost.h"

namespace {
constexpr double FRAME = 1 / 60.0;

void frame_full_cafe(benchmark::State& state) {
    App app;
    if (!ShowHost::Open()) return state.SkipWithError("There is no café");
    app.RunFor(20);
    for (auto _ : state) app.Frame(FRAME);
}
BENCHMARK(frame_full_cafe)->Unit(benchmark::kMicrosecond)->MinTime(2);

void draw_full_cafe(benchmark::State& state) {
    const std::unique_ptr<Display> display = Display::Open({.width = 1080, .height = 1920, .isOffscreen = true});
    if (!display) return state.SkipWithError("Nothing can be drawn here");
    App app;
    Screen::Set({1080, 1920});
    WorldView::Open();
    if (!ShowHost::Open()) return state.SkipWithError("There is no café");
    app.RunFor(20);
    WorldView::Draw();
    for (auto _ : state) {
        app.Frame(FRAME);
        WorldView::Draw();
        display->Present(false);
    }
    state.counters["draw calls"] = WorldView::LastPicture().drawCalls;
    state.counters["triangles"] = static_cast<double>(WorldView::LastPicture().triangles);
    state.counters["shadow triangles"] = static_cast<double>(WorldView::LastPicture().shadowTriangles);
    state.counters["prepare ms"] = WorldView::LastPicture().prepareMilliseconds;
    WorldView::Close();
}
// Without a graphics card, most of the work is done by other threads.
BENCHMARK(draw_full_cafe)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
}  // namespace
