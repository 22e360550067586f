#include <fmt/format.h>

#include <cstdint>
#include <exception>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <string>

#include "platform/base/Random.h"
#include "tests/robot/Robot.h"
#include "tests/robot/Tour.h"
#include "tests/support/GameRun.h"

namespace {
using Arguments = std::map<std::string, std::string>;

constexpr char USAGE[] =
    "usage: cafe-robot [--minutes N] [--seed S] [--save FOLDER]\n"
    "       cafe-robot --tour FOLDER [--language DE] [--size WxH]\n";
constexpr auto WHOLE_FOLDER =
    std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing;

Arguments ReadArguments(int count, char** words) {
    Arguments arguments = {{"--minutes", "60"}, {"--seed", "1"},    {"--save", ""},
                           {"--tour", ""},      {"--language", ""}, {"--size", "540x960"}};
    for (int i = 1; i < count; i += 2) {
        if (!arguments.contains(words[i]) || i + 1 == count) throw std::invalid_argument(words[i]);
        arguments[words[i]] = words[i + 1];
    }
    return arguments;
}

bool PlayOn(TestDevice& device, double minutes) {
    GameRun game(device);
    game.AllowErrors();
    Robot robot(game);
    bool isWell = robot.Play(minutes);
    fmt::print("{}", robot.Report());
    if (!isWell) fmt::print(stderr, "{}\n", robot.Trouble());
    for (const Log::Line& line : game.log.Lines()) {
        if (line.level < Log::Level::ERROR) continue;
        fmt::print(stderr, "error: {} {}\n", line.text, line.about);
        isWell = false;
    }
    return isWell;
}

/// Goes on with the game in the folder, if there is one, and leaves its own there.
bool Play(double minutes, const Files::Path& save) {
    TestDevice device;
    device.isNewPlayer = true;
    std::filesystem::create_directories(device.folder);
    if (!save.empty()) {
        std::filesystem::create_directories(save);
        std::filesystem::copy(save, device.folder, WHOLE_FOLDER);
    }
    const bool isWell = PlayOn(device, minutes);
    if (!save.empty()) std::filesystem::copy(device.folder, save, WHOLE_FOLDER);
    return isWell;
}

Vec2 ReadSize(const std::string& text) {
    const size_t cross = text.find('x');
    if (cross == std::string::npos) throw std::invalid_argument(text);
    const Vec2 size(std::stoi(text), std::stoi(text.substr(cross + 1)));
    if (size.x <= 0 || size.y <= 0) throw std::invalid_argument(text);
    return size;
}

bool Obey(const Arguments& arguments) {
    const std::uint64_t seed = std::stoull(arguments.at("--seed"));
    Random::SeedEveryRun(seed);
    Random::Seed(seed);
    if (const std::string& folder = arguments.at("--tour"); !folder.empty())
        return RunTour(folder, arguments.at("--language"), ReadSize(arguments.at("--size")));
    return Play(std::stod(arguments.at("--minutes")), arguments.at("--save"));
}
}  // namespace

int main(int count, char** words) {
    try {
        return Obey(ReadArguments(count, words)) ? 0 : 1;
    } catch (const std::invalid_argument& error) {
        fmt::print(stderr, "bad argument ({})\n{}", error.what(), USAGE);
        return 2;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
