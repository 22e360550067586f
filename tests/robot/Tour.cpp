/*
 * Plays through legs of stops, each leg in a game of its own, and checks that the expected screen
 * is reached, its picture taken and its texts fit. Problems are printed to stderr and the walk
 * goes on, so one run can show many of them; once false, the result stays false. Screens that no
 * stop is named after are found by comparing the stops with the template files.
 */
#include "tests/robot/Tour.h"

#include <fmt/format.h>

#include <filesystem>
#include <optional>
#include <set>

#include "app/Options.h"
#include "app/Stage.h"
#include "tests/robot/TextFitting.h"
#include "tests/robot/TourStops.h"
#include "tests/robot/Tourist.h"
#include "tests/support/GameRun.h"
#include "ui/localisation/LocalisationFacade.h"

namespace {

/// Each screen has a template of its name.
std::set<std::string> AllScreens() {
    std::set<std::string> screens;
    for (const auto& file : std::filesystem::directory_iterator(Files::DataFolder() / "templates/screens")) {
        const std::string name = file.path().stem().string();
        if (name.starts_with("Screen")) screens.insert(name);
    }
    return screens;
}

Options OffscreenAt(Vec2 size) {
    Options options;
    options.isOffscreen = true;
    options.width = static_cast<int>(size.x);
    options.height = static_cast<int>(size.y);
    return options;
}

bool Reach(Tourist& tourist, const TourStop& stop) {
    // Other stops carry on from where the one before has left the game, so their place in the leg
    // matters.
    if (stop.from == TourStop::From::CAFE) tourist.ReturnToCafe();
    stop.way(tourist);
    tourist.Wait(stop.seconds);
    return tourist.IsLookingAt(stop.Screen());
}

/// Prints them, and answers whether there were none.
bool ReportMisfits(const TourStop& stop, const std::string& language, std::set<std::string>& known) {
    bool isNone = true;
    for (const std::string& misfit : MisfitTexts()) {
        // A misfit seen earlier in the leg is neither printed again nor counted against this stop.
        // It has already failed the leg where it first appeared.
        if (!known.insert(misfit).second) continue;
        fmt::print(stderr, "{} at {}: {}\n", language, stop.name, misfit);
        isNone = false;
    }
    return isNone;
}

/// False if a stop was not reached, a text does not fit, or the game has logged an error. Without a folder nothing is
/// drawn.
bool Walk(const TourLeg& leg, const Files::Path& folder, const std::string& language, Vec2 size) {
    TestDevice device;
    device.isNewPlayer = leg.isNewPlayer;
    GameRun game(device, size, leg.setOptions);
    game.AllowErrors();
    // Uses the game's app, so it is declared after the game and destroyed before it.
    std::optional<Stage> stage;
    if (!folder.empty()) stage.emplace(game.app, OffscreenAt(size)).SetDrawing(false);
    // ForceLanguage below needs the instance, which the app may create only after running for a
    // while.
    game.app.RunUntil([] { return static_cast<bool>(LocalisationFacade::Instance()); });
    if (!language.empty()) LocalisationFacade::Instance()->ForceLanguage(language);

    Tourist tourist(game);
    bool isWhole = true;
    std::set<std::string> misfits;
    for (const TourStop& stop : leg.stops) {
        // A picture is tried only after the stop is reached. Without a stage, reaching it is
        // enough.
        if (!Reach(tourist, stop) || (stage && !stage->Shoot((folder / (stop.name + ".png")).string()))) {
            fmt::print(stderr, "No picture of {}: the tour stands at {}\n", stop.name, game.Location());
            isWhole = false;
        }
        // The call stands to the left of &&, so texts are still checked after an earlier failure,
        // even at a stop that was not reached.
        isWhole = ReportMisfits(stop, LocalisationFacade::Instance()->language(), misfits) && isWhole;
    }
    // Errors do not end the run, so they are gathered from the log after the last stop.
    for (const Log::Line& line : game.log.Lines()) {
        if (line.level < Log::Level::ERROR) continue;
        fmt::print(stderr, "error: {} {}\n", line.text, line.about);
        isWhole = false;
    }
    return isWhole;
}

}  // namespace

std::set<std::string> ScreensWithoutStop() {
    std::set<std::string> screens = AllScreens();
    for (const TourLeg& leg : TourLegs()) {
        // Erasing a name that is not in the set does nothing, so a stop may have a name that is no
        // screen's.
        for (const TourStop& stop : leg.stops) screens.erase(stop.name);
    }
    return screens;
}

bool RunTour(const Files::Path& folder, const std::string& language, Vec2 size) {
    if (!folder.empty()) std::filesystem::create_directories(folder);
    bool isWhole = true;
    // Walk is called before isWhole is looked at, so the remaining legs still run after one has
    // failed.
    for (const TourLeg& leg : TourLegs()) isWhole = Walk(leg, folder, language, size) && isWhole;
    for (const std::string& screen : ScreensWithoutStop()) {
        fmt::print(stderr, "No picture of {}: the tour has no stop there\n", screen);
        isWhole = false;
    }
    return isWhole;
}
