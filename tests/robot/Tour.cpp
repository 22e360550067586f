#include "tests/robot/Tour.h"

#include <fmt/format.h>

#include <filesystem>
#include <set>

#include "app/Options.h"
#include "app/Stage.h"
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
    if (stop.from == TourStop::From::CAFE) tourist.ReturnToCafe();
    stop.way(tourist);
    tourist.Wait(stop.seconds);
    return tourist.IsLookingAt(stop.Screen());
}

/// False if a stop has no picture, or the game has logged an error.
bool Walk(const TourLeg& leg, const Files::Path& folder, const std::string& language, Vec2 size) {
    TestDevice device;
    device.isNewPlayer = leg.isNewPlayer;
    GameRun game(device, size, leg.setOptions);
    game.AllowErrors();
    Stage stage(game.app, OffscreenAt(size));
    stage.SetDrawing(false);
    game.app.RunUntil([] { return static_cast<bool>(LocalisationFacade::Instance()); });
    if (!language.empty()) LocalisationFacade::Instance()->ForceLanguage(language);

    Tourist tourist(game);
    bool isWhole = true;
    for (const TourStop& stop : leg.stops) {
        if (Reach(tourist, stop) && stage.Shoot((folder / (stop.name + ".png")).string())) continue;
        fmt::print(stderr, "No picture of {}: the tour stands at {}\n", stop.name, game.Location());
        isWhole = false;
    }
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
        for (const TourStop& stop : leg.stops) screens.erase(stop.name);
    }
    return screens;
}

bool RunTour(const Files::Path& folder, const std::string& language, Vec2 size) {
    std::filesystem::create_directories(folder);
    bool isWhole = true;
    for (const TourLeg& leg : TourLegs()) isWhole = Walk(leg, folder, language, size) && isWhole;
    for (const std::string& screen : ScreensWithoutStop()) {
        fmt::print(stderr, "No picture of {}: the tour has no stop there\n", screen);
        isWhole = false;
    }
    return isWhole;
}
