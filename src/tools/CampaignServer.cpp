// Offers the game a prize campaign, well or badly.

#include <cstdio>
#include <optional>

#include "tools/campaigns/CampaignArt.h"
#include "tools/campaigns/CampaignService.h"
#include "tools/server/ServerProgram.h"

namespace {
constexpr const char* USAGE =
    "campaign-server [--port N] [--slow BYTES_PER_SECOND] [--stall] [--status CODE] [--no-data] [--broken] "
    "[--no-video]\n"
    "  --port      8001 unless given\n"
    "  --slow      sends no faster than that\n"
    "  --stall     begins every answer and never ends it\n"
    "  --status    answers everything with that status\n"
    "  --no-data   has no campaign, no prize and no history\n"
    "  --broken    answers with JSON that stops half-way\n"
    "  --no-video  promotes with a picture\n";

// Goes through the words that ReadArguments has left over. The first unknown one gives an empty
// answer, which makes main print the usage.
std::optional<CampaignService::Settings> ReadSettings(const ServerProgram& program) {
    CampaignService::Settings settings{.manner = program.manner};
    for (const std::string_view argument : program.otherArguments) {
        if (argument == "--no-data") {
            settings.hasData = false;
        } else if (argument == "--broken") {
            settings.isJsonBroken = true;
        } else if (argument == "--no-video") {
            settings.hasVideo = false;
        } else {
            return {};
        }
    }
    return settings;
}
}  // namespace

int main(int count, char** arguments) {
    ServerProgram program{.port = 8001};
    // ReadArguments has to come first, because ReadSettings takes manner and otherArguments from
    // the program.
    const auto settings = program.ReadArguments(count, arguments) ? ReadSettings(program) : std::nullopt;
    if (!settings) {
        std::fputs(USAGE, stderr);
        return 2;
    }
    // Stands outside the callback, which can make the service only once it is given the server.
    // Made inside, it would be gone as soon as the callback returns.
    std::optional<CampaignService> service;
    return program.Serve({}, [&](HttpServer& server) {
        service.emplace(server).settings = *settings;
        // With --no-video the video is not even asked for. The service has its own copy of the
        // settings by now, so the change must go there.
        if (settings->hasVideo && CampaignArt::Video().empty()) {
            std::puts("Without the program ffmpeg there is no video.");
            service->settings.hasVideo = false;
        }
        std::printf("Start the game with --campaigns %s\n", server.Address().c_str());
    });
}
