/*
 * Runs the robot player from the command line. The words become Arguments, laid over defaults, and
 * Obey then either lets one Player play or sends RunTour through the screens. A Player keeps one
 * device folder and one diary for the whole run, while each visit builds its own GameRun and
 * Robot, so the saved game and the notes outlive each closing of the game. The exit code is 0 when
 * all went well, 1 for trouble on the way and 2 for a bad argument.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <exception>
#include <filesystem>
#include <map>
#include <memory>
#include <ranges>
#include <set>
#include <stdexcept>
#include <string>

#include "online/TruskBuildInfo.h"
#include "platform/base/Random.h"
#include "platform/io/Text.h"
#include "tests/robot/Robot.h"
#include "tests/robot/RobotReport.h"
#include "tests/robot/Tour.h"
#include "tests/support/GameRun.h"

namespace {
constexpr char USAGE[] = R"(usage: cafe-robot [--minutes N | --days N] [OPTION...]
       cafe-robot --tour FOLDER [--language DE] [--size WxH]
       cafe-robot --fit DE,FR,... [--size WxH]

  --minutes N    plays without a break; 60 unless said
  --days N       plays for ten minutes at 8, 12, 16 and 20 o'clock, and closes the game in between
  --until NAME   ends early with this milestone of the report; several are joined by commas
  --adverts      takes the adverts that are offered
  --event        the seasonal event runs for the first four weeks
  --seed S       another player's luck
  --size WxH     of the window; 540x960 unless said
  --save FOLDER  goes on with the game that is saved there, and leaves its own
  --income N     also reports the income, for every N minutes
  --trace        prints what it is doing
  --tour FOLDER  leaves a picture of every screen, and names the texts that do not fit
  --fit CODES    the tour without pictures, once in each of these languages
)";
// Without the second flag, saving into a folder that already holds an earlier game would throw at
// the first file of the same name.
constexpr auto WHOLE_FOLDER =
    std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing;

constexpr int VISIT_HOURS[] = {8, 12, 16, 20}, VISITS_PER_DAY = std::size(VISIT_HOURS);
constexpr double MINUTE = 60, VISIT_SECONDS = 10 * MINUTE, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
const DateTime FIRST_DAY = DateTime::Of(2030, 3, 4);
// In a run by days, 2030-04-01 is day 28 when FIRST_DAY is day 0. The other date lies before
// FIRST_DAY, so that event has ended before the first visit.
constexpr char EVENT_RUNS[] = "SEASON_END=2030-04-01 23:59", EVENT_IS_OVER[] = "SEASON_END=2030-01-01 23:59";

struct Arguments {
    Arguments(int count, char** words) {
        for (int i = 1; i < count; ++i) {
            const std::string word = words[i];
            if (switches.contains(word)) {
                // The two maps hold the defaults and are also the list of known words: whatever is
                // in neither is refused.
                switches[word] = true;
            } else if (values.contains(word) && i + 1 < count) {
                // The extra step skips the value, so that it is not read as an option itself. A
                // name in last place has no value and ends in the throw below.
                values[word] = words[++i];
            } else {
                throw std::invalid_argument(word);
            }
        }
    }

    std::map<std::string, bool> switches = {{"--adverts", false}, {"--event", false}, {"--trace", false}};
    std::map<std::string, std::string> values = {
        {"--minutes", "60"}, {"--days", "0"}, {"--until", ""},    {"--seed", "1"},       {"--save", ""},
        {"--income", "0"},   {"--tour", ""},  {"--language", ""}, {"--size", "540x960"}, {"--fit", ""}};
};

Vec2 ReadSize(const std::string& text) {
    const size_t cross = text.find('x');
    if (cross == std::string::npos) throw std::invalid_argument(text);
    // For "540x960" the first stoi stops at the x and gives 540, and the second reads "960".
    // Without digits stoi throws invalid_argument too, which main answers with the usage.
    const Vec2 size(std::stoi(text), std::stoi(text.substr(cross + 1)));
    if (size.x <= 0 || size.y <= 0) throw std::invalid_argument(text);
    return size;
}

/// One player, with a device of their own.
class Player {
public:
    explicit Player(const Arguments& arguments) : _arguments(arguments), _seed(std::stoull(Value("--seed"))) {
        _device.isNewPlayer = true;
        std::filesystem::create_directories(_device.folder);
        for (const auto name : std::views::split(Value("--until"), ',')) _aims.emplace(name.begin(), name.end());
        // Checked before any play, so a misspelt milestone fails at once and not after a long run
        // that could never reach it.
        for (const std::string& aim : _aims) {
            if (!std::ranges::count(_diary->Milestones(), aim, &RobotDiary::Milestone::name))
                throw std::invalid_argument(aim);
        }
    }

    /// False after an error line, or when the robot got stuck.
    bool Play() {
        const Files::Path save = Value("--save");
        // This has to happen before the first GameRun starts on the folder. If the save folder
        // does not exist yet, the player starts anew.
        if (std::filesystem::exists(save)) std::filesystem::copy(save, _device.folder, WHOLE_FOLDER);
        const int days = std::stoi(Value("--days"));
        // Days win over minutes: with "--days 2 --minutes 30" the minutes are not read.
        const bool isWell = days > 0 ? VisitFor(days) : Visit(std::stod(Value("--minutes")) * MINUTE);
        // The result is not asked here: a game that got stuck is saved and reported as well.
        if (!save.empty()) {
            std::filesystem::create_directories(save);
            std::filesystem::copy(_device.folder, save, WHOLE_FOLDER);
        }

        fmt::print("{}", days > 0 ? RobotReport::ByDays(*_diary, VISITS_PER_DAY) : RobotReport::ByMinutes(*_diary));
        if (const int minutes = std::stoi(Value("--income")); minutes > 0)
            fmt::print("{}", RobotReport::Income(*_diary, minutes));
        return isWell;
    }

private:
    const std::string& Value(const std::string& name) const { return _arguments.values.at(name); }
    bool IsOn(const std::string& name) const { return _arguments.switches.at(name); }

    bool HasReachedAims() const {
        // all_of is true for an empty set, so without the first test a run that names no milestone
        // would end before its first step.
        return !_aims.empty() && std::ranges::all_of(_aims, [this](auto& aim) { return _diary->HasReached(aim); });
    }

    bool VisitFor(int days) {
        for (int visit = 0; visit < days * VISITS_PER_DAY && !HasReachedAims(); ++visit) {
            // Visit 5 is 5 / 4 = day 1 and 5 % 4 = 1, which is 12 o'clock on the second day.
            const int day = visit / VISITS_PER_DAY, hour = VISIT_HOURS[visit % VISITS_PER_DAY];
            _device.now = FIRST_DAY + TimeSpan::FromSeconds(day * DAY + hour * HOUR);
            if (!Visit(VISIT_SECONDS)) return false;
        }
        // Also when the milestones ended the loop early.
        return true;
    }

    bool Visit(double seconds) {
        // With one seed for all, every visit would have the same luck.
        const std::uint64_t seed = _seed();
        Random::SeedEveryRun(seed);
        Random::Seed(seed);
        GameRun game(_device, ReadSize(Value("--size")),
                     [this] { TruskBuildInfo::Initialize(IsOn("--event") ? EVENT_RUNS : EVENT_IS_OVER); });
        game.AllowErrors();
        Robot robot(game, {.watchesAdverts = IsOn("--adverts"), .thinksAloud = IsOn("--trace")}, _diary);
        // The answer is ignored because running out of time is the normal end of a visit. Real
        // trouble is read from the robot below.
        robot.PlayUntil([this] { return HasReachedAims(); }, seconds);

        std::string problems = robot.Trouble().empty() ? "" : robot.Trouble() + "\n";
        for (const Log::Line& line : game.log.Lines()) {
            if (line.level >= Log::Level::ERROR) problems += fmt::format("error: {} {}\n", line.text, line.about);
        }
        fmt::print(stderr, "{}", problems);
        return problems.empty();
    }

    // Must be declared before _seed, whose initialiser already reads it through Value. The
    // arguments have to outlive the player.
    const Arguments& _arguments;
    RandomGenerator _seed;
    std::set<std::string> _aims;
    TestDevice _device;
    const std::shared_ptr<RobotDiary> _diary = std::make_shared<RobotDiary>();
};

bool Obey(const Arguments& arguments) {
    const auto& values = arguments.values;
    // A Player seeds the dice itself at each visit, while tours are seeded once, below. With both
    // --tour and --fit given, the languages win and the folder is not used.
    if (values.at("--tour").empty() && values.at("--fit").empty()) return Player(arguments).Play();
    const std::uint64_t seed = std::stoull(values.at("--seed"));
    Random::SeedEveryRun(seed);
    Random::Seed(seed);
    const Vec2 size = ReadSize(values.at("--size"));
    if (values.at("--fit").empty()) return RunTour(values.at("--tour"), values.at("--language"), size);
    bool isWhole = true;
    // RunTour stands to the left of &&, so the remaining languages are still toured after one has
    // failed.
    for (const std::string_view language : Text::Split(values.at("--fit"), ','))
        isWhole = RunTour({}, std::string(language), size) && isWhole;
    return isWhole;
}
}  // namespace

int main(int count, char** words) {
    try {
        // A number too large for its type throws out_of_range, which is no invalid_argument and
        // therefore ends in the second handler, with 1.
        return Obey(Arguments(count, words)) ? 0 : 1;
    } catch (const std::invalid_argument& error) {
        fmt::print(stderr, "bad argument ({})\n{}", error.what(), USAGE);
        return 2;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
