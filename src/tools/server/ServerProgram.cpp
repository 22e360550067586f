/*
 * Reads the options common to the server programs and runs the polling loop. ReadArguments has to
 * come before Serve, which takes the port from it; the manner is not applied by Serve, so setUp
 * has to do that.
 */
#include "tools/server/ServerProgram.h"

#include <charconv>
#include <cstdio>
#include <exception>

namespace {
// The whole text must be a number above 0: "80x", "0" and "-5" fail.
bool ReadPositive(std::string_view text, int& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() && number > 0;
}
}  // namespace

bool ServerProgram::ReadArguments(int count, char** arguments) {
    for (int i = 1; i < count; ++i) {
        const std::string_view argument = arguments[i];
        int* number = argument == "--port"     ? &port
                      : argument == "--slow"   ? &manner.bytesPerSecond
                      : argument == "--status" ? &manner.status
                                               : nullptr;
        if (number) {
            // Steps on to the value; an option at the very end has none, which is a mistake.
            if (++i == count || !ReadPositive(arguments[i], *number)) return false;
        } else if (argument == "--stall") {
            manner.stallAfter = 0;
        } else {
            otherArguments.push_back(argument);
        }
    }
    return true;
}

int ServerProgram::Serve(const Files::Path& folder, const std::function<void(HttpServer&)>& setUp) const {
    try {
        HttpServer server(folder, port);
        setUp(server);
        for (std::size_t shown = 0;;) {
            // Output to a pipe or file is buffered, so the lines are pushed out before the next
            // wait.
            std::fflush(stdout);
            server.Poll(1000);
            for (; shown < server.Requests().size(); ++shown) {
                const HttpServer::Request& request = server.Requests()[shown];
                std::printf("%s %s\n", request.method.c_str(), request.path.c_str());
            }
        }
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "%s\n", problem.what());
        return 1;
    }
}
