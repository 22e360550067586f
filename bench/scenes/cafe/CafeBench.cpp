/*
 * Measures a café in full swing: the time of a frame without drawing, the memory after hours of
 * play, and frames drawn offscreen. FillCafe brings a new game to the same point for each
 * benchmark, by buying everything and playing two minutes. The numbers of iterations are fixed, so
 * the game is played equally far in every run.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <fstream>

#include "cafe/people/Customer.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/render/Display.h"
#include "platform/ui/Interface.h"
#include "platform/ui/paint/Painter.h"
#include "platform/world/WorldView.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/GameRun.h"

namespace {
constexpr double FRAME = 1 / 60.0;
constexpr Vec2 PHONE{1080, 1920};

/// Fifteen tables, all staff, and long enough for the seats to fill.
void FillCafe(GameRun& game, benchmark::State& state) {
    game.GoToCafe();
    CafeSetUp::SkipLessons();
    CafeSetUp::BuyEverything();
    game.app.RunFor(120);
    // Shown beside the time, since more people mean more work in a frame.
    state.counters["people"] = static_cast<double>(ObjectRegistry::FindAll<Character>().size());
}

double MegabytesInUse() {
    double pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    // The file counts in pages: 25600 of them at 4096 bytes are 104.9 MB.
    return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

void frame_full_cafe(benchmark::State& state) {
    TestDevice device;
    GameRun game(device, PHONE);
    FillCafe(game, state);
    for (auto _ : state) game.app.Frame(FRAME);
}
// At a sixtieth of a second each, these frames play about 333 seconds of the game.
BENCHMARK(frame_full_cafe)->Unit(benchmark::kMicrosecond)->Iterations(20'000);

void memory_full_cafe(benchmark::State& state) {
    TestDevice device;
    GameRun game(device, PHONE);
    FillCafe(game, state);
    const auto playFor = [&game](int minutes) {
        for (int minute = 0; minute < minutes; ++minute) {
            game.app.RunFor(60);
            // The log is emptied every minute, so that its growth is not taken for the game's.
            game.log.Clear();
        }
        return MegabytesInUse();
    };
    for (auto _ : state) {
        // FillCafe has played 2 minutes already, so 8 more make 10, and the 110 after those make
        // 120. The second call goes on from the first, so the names fit only in this order and
        // with a single iteration.
        state.counters["MB after 10 min"] = playFor(8);
        state.counters["MB after 2 h"] = playFor(110);
    }
}
BENCHMARK(memory_full_cafe)->Unit(benchmark::kSecond)->Iterations(1);

void draw_full_cafe(benchmark::State& state) {
    const std::unique_ptr<Display> display = Display::Open({.width = 1080, .height = 1920, .isOffscreen = true});
    if (!display) return state.SkipWithError("Nothing can be drawn here");
    TestDevice device;
    GameRun game(device, PHONE);
    WorldView::Open();
    FillCafe(game, state);
    Painter painter;
    // The world is drawn first and the interface over it, and only then is the picture presented.
    const auto draw = [&] {
        WorldView::Draw();
        painter.Begin(display->Width(), display->Height());
        Interface::Paint(painter);
        painter.End();
        display->Present(false);
    };
    // One picture ahead of the loop, so that what only the first one has to prepare is not timed.
    draw();
    for (auto _ : state) {
        game.app.Frame(FRAME);
        draw();
    }
    // The world and the interface count their draw calls apart, so they are added up. These
    // figures are of the last picture, not a mean.
    state.counters["draw calls"] = WorldView::LastPicture().drawCalls + painter.LastFrame().drawCalls;
    state.counters["triangles"] = static_cast<double>(WorldView::LastPicture().triangles);
    state.counters["shadow triangles"] = static_cast<double>(WorldView::LastPicture().shadowTriangles);
    state.counters["prepare ms"] = WorldView::LastPicture().prepareMilliseconds;
    state.counters["MB"] = MegabytesInUse();
    // Comes after the last figure is read and while the display is still open.
    WorldView::Close();
}
// Without a graphics card, most of the work is done by other threads.
BENCHMARK(draw_full_cafe)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(10);
}  // namespace
