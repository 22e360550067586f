#include "app/Options.h"

#include <fmt/format.h>

#include <charconv>
#include <functional>
#include <map>
#include <stdexcept>

#include "platform/io/Files.h"
#include "platform/io/Http.h"
#include "platform/io/Text.h"
#include "platform/services/PlayerScript.h"

namespace {
template <class T>
T Number(const std::string& option, const std::string& text, T lowest, T highest) {
    T number{};
    const char* end = text.data() + text.size();
    const auto [last, error] = std::from_chars(text.data(), end, number);
    if (error != std::errc() || last != end || !(number >= lowest && number <= highest)) {
        throw std::invalid_argument(
            fmt::format("{}: \"{}\" is no number from {} to {}", option, text, lowest, highest));
    }
    return number;
}
}  // namespace

const char* Options::Help() {
    return "usage: cafe [options]\n"
           "  --offscreen           without a window\n"
           "  --size 540x960        of the window, in pixels\n"
           "  --scene NAME or FILE  instead of the game's first scene\n"
           "  --seconds N           of game time, then quit\n"
           "  --speed X             game seconds in a real one; 0 = as fast as it can\n"
           "  --shot FILE.png       a picture of the last frame\n"
           "  --touch \"T X Y\"       a tap after T seconds; \"T X Y X2 Y2\" drags; can be repeated\n"
           "  --record FILE         writes down what the player touches\n"
           "  --replay FILE         plays such touches again, in a window of that shape\n"
           "  --outcome NAME        of the next advert, purchase, offer or review, like USER_CANCELLED; can be "
           "repeated\n"
           "  --interstitials       adverts also come unasked, to see when\n"
           "  --save FOLDER         where the player's things are kept\n"
           "  --server ADDRESS      fetches the configuration there; config-server prints its address\n"
           "  --campaigns ADDRESS   asks for prize campaigns there; campaign-server prints its address\n"
           "  --seed N              makes chance repeat itself\n"
           "  --version             tells the version\n"
           "  --help                this text\n";
}

Options Options::Read(const std::vector<std::string>& arguments) {
    Options options;
    using Value = std::function<void(const std::string&, const std::string&)>;
    const std::map<std::string, Value, std::less<>> valued = {
        {"--size",
         [&](const std::string& option, const std::string& text) {
             const auto cross = text.find('x');
             if (cross == std::string::npos)
                 throw std::invalid_argument(option + ": width and height are wanted, like 540x960");
             options.width = Number(option, text.substr(0, cross), 64, 8192);
             options.height = Number(option, text.substr(cross + 1), 64, 8192);
             options.isSizeWanted = true;
         }},
        {"--scene", [&](const std::string&, const std::string& text) { options.scene = text; }},
        {"--seconds",
         [&](const std::string& option, const std::string& text) { options.seconds = Number(option, text, 0.0, 1e9); }},
        {"--speed", [&](const std::string& option,
                        const std::string& text) { options.speed = Number(option, text, 0.0, 1000.0); }},
        {"--shot", [&](const std::string&, const std::string& text) { options.shot = text; }},
        {"--touch",
         [&](const std::string& option, const std::string& text) {
             if (!options.touches.Add(text)) {
                 throw std::invalid_argument(
                     fmt::format("{}: \"{}\" is neither \"time x y\" nor \"time x y x2 y2\"", option, text));
             }
         }},
        {"--record", [&](const std::string&, const std::string& text) { options.record = text; }},
        {"--replay",
         [&](const std::string& option, const std::string& text) {
             const auto lines = Files::Read(text);
             if (!lines) throw std::invalid_argument(fmt::format("{}: {} cannot be read", option, text));
             Recording& recording = options.recordings.emplace_back();
             for (const std::string_view line : Text::Split(*lines, '\n')) {
                 if (!line.empty() && !recording.Add(line)) {
                     throw std::invalid_argument(fmt::format("{}: \"{}\" is no touch", option, line));
                 }
             }
         }},
        {"--outcome",
         [&](const std::string& option, const std::string& text) {
             if (!PlayerScript::Knows(text)) {
                 throw std::invalid_argument(fmt::format("{}: nothing ends in \"{}\"", option, text));
             }
             options.outcomes.push_back(text);
         }},
        {"--save", [&](const std::string&, const std::string& text) { options.saveFolder = text; }},
        {"--server",
         [&](const std::string& option, const std::string& text) {
             if (!text.starts_with("http://") && !text.starts_with("https://"))
                 throw std::invalid_argument(option + ": an address is wanted, like http://127.0.0.1:8000");
             options.server = text;
         }},
        {"--campaigns",
         [&](const std::string& option, const std::string& text) {
             if (!Http::IsSecure(text))
                 throw std::invalid_argument(option + ": https is wanted, or an address like http://127.0.0.1:8001");
             options.campaigns = text;
         }},
        {"--seed",
         [&](const std::string& option, const std::string& text) {
             options.seed = Number<std::uint64_t>(option, text, 0, std::numeric_limits<std::uint64_t>::max());
         }},
    };
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& argument = arguments[i];
        if (argument == "--offscreen") {
            options.isOffscreen = true;
        } else if (argument == "--interstitials") {
            options.hasInterstitials = true;
        } else if (argument == "--help") {
            options.wantsHelp = true;
        } else if (argument == "--version") {
            options.wantsVersion = true;
        } else if (const auto found = valued.find(argument); found == valued.end()) {
            throw std::invalid_argument(fmt::format("There is no option {}: see --help", argument));
        } else if (i + 1 == arguments.size() || arguments[i + 1].empty()) {
            throw std::invalid_argument(argument + " needs a value: see --help");
        } else {
            found->second(argument, arguments[++i]);
        }
    }
    return options;
}
