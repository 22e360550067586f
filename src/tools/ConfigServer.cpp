// Serves a folder of configuration files to the game, well or badly.

#include <charconv>
#include <cstdio>
#include <exception>
#include <string_view>

#include "tools/server/HttpServer.h"

namespace {
constexpr const char* USAGE =
    "config-server FOLDER [--port N] [--slow BYTES_PER_SECOND] [--stall] [--status CODE]\n"
    "  --port    8000 unless given\n"
    "  --slow    sends no faster than that\n"
    "  --stall   begins every answer and never ends it\n"
    "  --status  answers everything with that status; from 300 on without the files\n";

int Serve(const Files::Path& folder, int port, const HttpServer::Reply& manner) {
    HttpServer server(folder, port);
    server.Answer("", manner);
    std::printf("Serving %s. Start the game with --server %s\n", folder.c_str(), server.Address().c_str());
    std::fflush(stdout);
    for (std::size_t shown = 0;;) {
        server.Poll(1000);
        for (; shown < server.Requests().size(); ++shown) {
            const HttpServer::Request& request = server.Requests()[shown];
            std::printf("%s %s\n", request.method.c_str(), request.path.c_str());
            std::fflush(stdout);
        }
    }
}
}  // namespace

int main(int count, char** arguments) {
    Files::Path folder;
    int port = 8000;
    HttpServer::Reply manner;
    for (int i = 1; i < count; ++i) {
        const std::string_view argument = arguments[i];
        int* number = argument == "--port"     ? &port
                      : argument == "--slow"   ? &manner.bytesPerSecond
                      : argument == "--status" ? &manner.status
                                               : nullptr;
        bool isFine = true;
        if (number) {
            const std::string_view text = ++i < count ? arguments[i] : "";
            const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), *number);
            isFine = error == std::errc() && end == text.data() + text.size() && *number > 0;
        } else if (argument == "--stall") {
            manner.stallAfter = 0;
        } else {
            isFine = folder.empty() && !argument.starts_with("--");
            folder = argument;
        }
        if (!isFine) {
            std::fputs(USAGE, stderr);
            return 2;
        }
    }
    if (!std::filesystem::is_directory(folder)) {
        std::fputs(folder.empty() ? USAGE : "There is no such folder\n", stderr);
        return 2;
    }
    try {
        return Serve(folder, port, manner);
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "%s\n", problem.what());
        return 1;
    }
}
