/*
 * Plays the game without drawing and reports its longest frame, for the stops of a tour and for a
 * stretch of repeated saves. FrameWatch hooks the PUBLISH phase of the app and keeps the longest
 * span between two calls, until TakeLongest hands it out and starts afresh. A watch needs a game
 * to hook, so it is made after the game.
 */
#include <algorithm>
#include <stdexcept>
#include <string>
#include <utility>

#include "bench/figures/Figures.h"
#include "bench/figures/FullSave.h"
#include "bench/figures/Meter.h"
#include "core/singletons/Facades.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/map/ScreenMap.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tests/robot/TourStops.h"
#include "tests/robot/Tourist.h"
#include "tests/support/GameRun.h"
#include "ui/screens/ScreenFacade.h"

namespace {
constexpr double LONGEST_FRAME_MILLISECONDS = 16;
/// The way to this stop buys a whole café between two frames, which no player can.
constexpr char STOP_THAT_BUYS_ALL[] = "ScreenLayerMainHUD";

// Takes the larger of each part by itself, so the two may come from different frames: {20, 5} and
// {10, 8} give {20, 8}.
Times Longer(const Times& a, const Times& b) { return {std::max(a.real, b.real), std::max(a.work, b.work)}; }

/// Times frames from one beginning to the next, so that nothing is missed. Those behind a loading screen do not count.
class FrameWatch {
public:
    explicit FrameWatch(GameRun& game) : _game(game) {
        game.app.On(App::Phase::PUBLISH, [this] { NoteFrame(); });
    }

    /// Since the last call.
    Times TakeLongest() {
        // Closes the span that is still open, so that it counts for this reading and not for the
        // next.
        NoteFrame();
        return std::exchange(_longest, {});
    }

private:
    void NoteFrame() {
        const Times end = Times::Now();
        const bool isLoading = IsLoading();
        // Neither end of the span may be loading, which drops the frames into and out of a loading
        // screen too. As _wasLoading starts out true, the first call only sets the beginning.
        if (!isLoading && !_wasLoading) _longest = Longer(_longest, end - _begin);
        _wasLoading = isLoading;
        // Read anew, so that the time spent in IsLoading is not charged to the next frame.
        _begin = Times::Now();
    }

    bool IsLoading() const {
        const Ref<ScreenCafeRoot> cafe = ScreenCafeRoot::_pInstance();
        if (cafe && cafe->_pIsShowing() && cafe->_pIsShowingLoadingScreen()) return true;
        if (ScreenMap::_pInstance() && ScreenMap::_pInstance()->_pIsShowingSplash()) return true;
        // Without a ScreenFacade the location is empty, and an empty one counts as loading.
        const std::string location = Facades<ScreenFacade>::Instance() ? _game.Location() : "";
        return location.empty() || location.find("ScreenLoading") != std::string::npos;
    }

    GameRun& _game;
    Times _begin, _longest;
    bool _wasLoading = true;
};

void MeasureLeg(Scoreboard& board, const TourLeg& leg) {
    TestDevice device;
    device.isNewPlayer = leg.isNewPlayer;
    GameRun game(device, {540, 960}, leg.setOptions);
    Tourist tourist(game);
    FrameWatch watch(game);
    for (const TourStop& stop : leg.stops) {
        if (stop.from == TourStop::From::CAFE) tourist.ReturnToCafe();
        stop.way(tourist);
        // Throws away what the way here has cost, so only the wait below is measured for this
        // stop.
        if (stop.name == STOP_THAT_BUYS_ALL) watch.TakeLongest();
        tourist.Wait(stop.seconds);
        board.Milliseconds("frame: " + stop.name, watch.TakeLongest(), LONGEST_FRAME_MILLISECONDS);
        if (!tourist.IsLookingAt(stop.Screen())) throw std::runtime_error("The tour stands at " + game.Location());
    }
}
}  // namespace

void MeasureScreens(Scoreboard& board) {
    for (const TourLeg& leg : TourLegs()) MeasureLeg(board, leg);
}

void MeasureSaving(Scoreboard& board, const Files::Path& save) {
    constexpr int SAVES = 10;
    FullSaveDevice device(save);
    GameRun game(device, {540, 960}, OpenSeason);
    game.GoToCafe();
    Tourist(game).ReturnToCafe();
    FrameWatch watch(game);
    game.app.RunFor(SAVES * OnApplicationPauseManager::SECONDS_BETWEEN_SAVES);
    board.Milliseconds("frame: ten saves of four full cafés", watch.TakeLongest(), LONGEST_FRAME_MILLISECONDS);
}
