/*
 * Measures the game in a real window and against the wall clock: the start, the waits on the way
 * to the globe and into a café, and the pictures, draw calls and memory there. WindowedGame plays
 * the real loop until a condition holds. CafeVisitor moves the same game on in two ways: through
 * Tourist where the time taken does not matter, and through the window where it is measured or
 * pictures are needed.
 */
#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <stdexcept>
#include <string>
#include <utility>

#include "app/GameLoop.h"
#include "app/Options.h"
#include "app/Stage.h"
#include "bench/figures/Figures.h"
#include "bench/figures/FullSave.h"
#include "bench/figures/Meter.h"
#include "cafe/CafeController.h"
#include "cafe/tables/TableItem.h"
#include "cafe/tables/Tile.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "flow/map/MapController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/services/PlayerScript.h"
#include "platform/sound/Sounds.h"
#include "platform/ui/UiRect.h"
#include "platform/world/WorldView.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/map/ScreenMap.h"
#include "tests/robot/Tourist.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/GameRun.h"

namespace {
constexpr double START_MILLISECONDS = 1500, TRIP_MILLISECONDS = 1000;
constexpr double LEAST_PICTURES_A_SECOND = 30, MOST_DRAW_CALLS = 200, MOST_MEGABYTES = 300;
constexpr double CAFE_SPLASH_SECONDS = 3, GLOBE_SPLASH_SECONDS = 1;
constexpr double SECONDS_TO_FILL = 100, SECONDS_TO_SETTLE = 2.5, SECONDS_OF_PICTURES = 2, PATIENCE_SECONDS = 30;

// Less than being in sight: the loading screen may still cover the café. MeasureStart waits for
// this, a trip for IsCafeInSight.
bool IsCafeLoaded() { return ScreenCafeRoot::_pInstance() && ScreenCafeRoot::_pInstance()->_pIsShowing(); }
bool IsCafeInSight() { return IsCafeLoaded() && !ScreenCafeRoot::_pInstance()->_pIsShowingLoadingScreen(); }
bool IsGlobeInSight() {
    return ScreenMap::_pInstance() && ScreenMap::_pInstance()->_pIsShowing() && !MapController::_pIsCovered();
}

/// The game as a player runs it: window, sound and the real loop, but without its rests between pictures.
class WindowedGame {
public:
    explicit WindowedGame(const Files::Path& save)
        : device(save), game(device, {540, 960}, OpenSeason), _stage(game.app, _options) {
        PlayerScript::SetPlayerPresent(false);  // nobody is there to close an advert
        Sounds::OpenDevice();
    }

    /// In real time, with pictures. Answers how many.
    int PlayUntil(const std::function<bool()>& isOver) {
        GameLoop loop(game.app, _stage, _options);
        const double start = Times::Now().real;
        int pictures = 0;
        // The condition is asked before each picture, so one that holds already gives 0 pictures.
        for (double last = start; !isOver(); ++pictures) {
            const double now = Times::Now().real;
            // Ends a wait for something that never comes. The time counts from the beginning of
            // this call, not of the game.
            if (now - start > PATIENCE_SECONDS) throw std::runtime_error("The game stands at " + game.Location());
            // Hands the loop the real time since the step before. The first step gets next to
            // nothing, as last begins at start.
            loop.Step(now - std::exchange(last, now));
            if (!game.app.HasFocus()) throw std::runtime_error("The window has lost the focus, and draws less");
            // Kept across calls, until TakeMostDrawCalls sets it back to 0.
            _mostDrawCalls = std::max(_mostDrawCalls, _stage.DrawCalls());
        }
        _stage.SetDrawing(false);  // whatever else moves the game on is in a hurry
        return pictures;
    }

    void PlayPictures(int count) {
        // Counts down as it is asked: from 2 it sees 2, 1 and 0, and stops after two pictures. The
        // count must not be negative.
        PlayUntil([&count] { return count-- == 0; });
    }

    int PlayFor(double seconds) {
        // The seconds must not exceed PATIENCE_SECONDS, or PlayUntil throws before the end is
        // reached.
        return PlayUntil([end = Times::Now().real + seconds] { return Times::Now().real >= end; });
    }

    /// Of one picture, since the last call.
    int TakeMostDrawCalls() { return std::exchange(_mostDrawCalls, 0); }

    // The order of the members matters: the game is built on the device, and the stage on the
    // game's app and the options. They are destroyed the other way round, so nothing outlives what
    // it was built on.
    FullSaveDevice device;
    GameRun game;

private:
    Options _options;
    Stage _stage;
    int _mostDrawCalls = 0;
};

class CafeVisitor {
public:
    CafeVisitor(Scoreboard& board, const Files::Path& save) : _board(board), _window(save), _tourist(_window.game) {}

    void VisitAll() {
        _window.PlayUntil(IsCafeLoaded);
        _window.game.GoToCafe();
        WaitForModels();
        for (const GameDefines::ECafe cafe : GlobalDefines::CAFES) {
            TravelTo(cafe);
            Watch(EnumText(cafe));
        }
    }

private:
    /// A player sees the globe after some minutes in the first café. Until then, the models of all scenes are built.
    void WaitForModels() {
        const double start = Times::Now().real;
        WorldView::Models().FillCache();  // as the game does where somebody plays
        // The patience of PlayUntil holds here too, so filling the cache has to be done within 30
        // seconds.
        _window.PlayUntil([] { return !WorldView::Models().IsFillingCache(); });
        fmt::print("     the models of all other scenes are built behind the first café in {:.0f} s\n",
                   Times::Now().real - start);
    }

    void ClosePopups() {
        CafeSetUp::SilenceGoals();
        _tourist.Wait(SECONDS_TO_SETTLE);
        _tourist.ReturnToCafe();
    }

    void TravelTo(GameDefines::ECafe cafe) {
        // The trip starts with a tap at a place on the screen, so popups have to be gone first.
        ClosePopups();
        TimeTrip("globe", "ScreenLayerTopMain/Safe/Column/Map", IsGlobeInSight, GLOBE_SPLASH_SECONDS);
        _tourist.TapMarker(cafe);
        // TimeTrip reads the place of its button at once, so the map gets time to settle after the
        // tap on the marker.
        _tourist.Wait(SECONDS_TO_SETTLE);
        TimeTrip(EnumText(cafe), "ScreenMap/Safe/Open/Rise/Board/Enter", IsCafeInSight, CAFE_SPLASH_SECONDS);
    }

    void TimeTrip(const std::string& goal, std::string_view button, bool (*hasArrived)(), double splashSeconds) {
        // The place and the model count are read before the clock starts, so that finding them is
        // not part of the wait.
        const Rect place = GameRun::Find(button).ScreenRect();
        const int built = WorldView::Models().BuiltCount();
        const double press = Times::Now().real;
        _window.game.TapAt({place.x + place.width / 2, place.y + place.height / 2});
        _window.PlayUntil(hasArrived);
        // The splash has a fixed length, which is taken off: arriving 3.4 s after the press with a
        // splash of 3 s counts as 400 ms.
        _board.AtMost(goal + ": press to first picture, beyond the splash",
                      (Times::Now().real - press - splashSeconds) * 1000, TRIP_MILLISECONDS, "ms",
                      fmt::format("{} models built", WorldView::Models().BuiltCount() - built));
    }

    void Watch(const std::string& cafe) {
        constexpr float ALL_THE_WAY = 1000;
        ClosePopups();
        _tourist.Wait(SECONDS_TO_FILL);
        CountPictures(cafe + ", full");
        MixTableStyles();
        CameraController::_pInstance()->SetCameraFieldOfView(ALL_THE_WAY);
        CountPictures(cafe + ", mixed tables, zoomed out");
        _board.AtMost(cafe + ": memory", ResidentMegabytes(), MOST_MEGABYTES, "MB");
    }

    static void MixTableStyles() {
        CafeController& cafe = *CafeController::_pInstance();
        const auto& styles = cafe._pCafeData()->_pTableData();
        // Deals the styles out in turn: with three of them, the first five tables get 0, 1, 2, 0,
        // 1. There has to be at least one style, as the remainder is taken by their number.
        std::size_t number = 0;
        for (const Ref<Tile>& table : cafe._pTiles())
            table->AssignTablePrefab(styles[number++ % styles.size()]->_pItemType());
    }

    void CountPictures(const std::string& view) {
        constexpr int PICTURES_TO_WARM_UP = 60;
        ClosePopups();
        _window.PlayPictures(PICTURES_TO_WARM_UP);
        // Forgets the peak of the trip and the warm-up, so that the draw calls below belong to the
        // measured seconds.
        _window.TakeMostDrawCalls();

        const Times start = Times::Now();
        const int pictures = _window.PlayFor(SECONDS_OF_PICTURES);
        const Times span = Times::Now() - start;
        // Triangles are those of the last picture alone, while the draw calls printed beside them
        // are the peak of the whole stretch.
        const WorldRenderer::Statistics& last = WorldView::LastPicture();
        // Divides by the time that really passed, as the last picture may run past the end: 121
        // pictures in 2.02 s are 59.9 a second.
        _board.AtLeast(view + ": pictures", pictures / span.real, LEAST_PICTURES_A_SECOND, "/s",
                       fmt::format("main thread {:.3g} ms each", span.work * 1000 / pictures));
        _board.AtMost(view + ": draw calls", _window.TakeMostDrawCalls(), MOST_DRAW_CALLS, "",
                      fmt::format("{} triangles, {} for shadows", last.triangles, last.shadowTriangles));
    }

    Scoreboard& _board;
    WindowedGame _window;
    Tourist _tourist;
};
}  // namespace

void MeasureStart(Scoreboard& board, const Files::Path& save) {
    WindowedGame window(save);
    window.PlayUntil([] { return IsCafeLoaded() && !App::IsFrameRateUncapped(); });
    // PlayUntil stops without playing another picture once its condition holds, so one more is
    // played with the café loaded.
    window.PlayPictures(1);
    // Now counts from the start of the process, so this point in time is itself the length of the
    // start.
    const Times start = Times::Now();
    const int built = WorldView::Models().BuiltCount();
    // Only a start that builds no models is held against the limit. Any other is printed without
    // touching the verdict.
    if (built == 0) return board.Milliseconds("start to a loaded café", start, START_MILLISECONDS);
    fmt::print("     the very first start, which builds {} models, takes {:.2f} s\n", built, start.real);
}

void MeasureCafes(Scoreboard& board, const Files::Path& save) { CafeVisitor(board, save).VisitAll(); }
