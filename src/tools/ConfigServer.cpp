// Serves a folder of configuration files to the game, well or badly.

#include <cstdio>

#include "tools/server/ServerProgram.h"

namespace {
constexpr const char* USAGE =
    "config-server FOLDER [--port N] [--slow BYTES_PER_SECOND] [--stall] [--status CODE]\n"
    "  --port    8000 unless given\n"
    "  --slow    sends no faster than that\n"
    "  --stall   begins every answer and never ends it\n"
    "  --status  answers everything with that status; from 300 on without the files\n";
}  // namespace

int main(int count, char** arguments) {
    ServerProgram program{.port = 8000};
    // Exactly one other word is allowed, the folder. The size is tested before front(), which
    // needs an element; a word with two dashes here is an option that ReadArguments left over.
    if (!program.ReadArguments(count, arguments) || program.otherArguments.size() != 1 ||
        program.otherArguments.front().starts_with("--")) {
        std::fputs(USAGE, stderr);
        return 2;
    }
    const Files::Path folder = program.otherArguments.front();
    // Tested before anything is served, so that a mistyped folder ends with 2, just like wrong
    // usage.
    if (!std::filesystem::is_directory(folder)) {
        std::fputs("There is no such folder\n", stderr);
        return 2;
    }
    return program.Serve(folder, [&](HttpServer& server) {
        server.Answer("", program.manner);
        std::printf("Serving %s. Start the game with --server %s\n", folder.c_str(), server.Address().c_str());
    });
}
