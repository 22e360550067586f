#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "tools/server/HttpServer.h"

/// What the programs around an HttpServer share: the options that make it bad, and the loop.
class ServerProgram {
public:
    int port = 0;
    /// How every answer is sent.
    HttpServer::Reply manner;
    /// The arguments that are the program's own.
    std::vector<std::string_view> otherArguments;

    /// False for a mistake.
    bool ReadArguments(int count, char** arguments);
    /// Sets the server up, and serves until the process is ended, with a line for each request. Answers the exit code
    /// when it cannot.
    int Serve(const Files::Path& folder, const std::function<void(HttpServer&)>& setUp) const;
};
