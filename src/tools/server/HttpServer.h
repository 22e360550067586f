#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/io/Files.h"
#include "platform/io/Http.h"

/// A small server on this machine's own address, for tests and for trying out configuration files. It has no
/// thread: whoever owns it polls it, so that a test can run both ends. It can be told to be as bad as real ones.
class HttpServer {
public:
    struct Request {
        std::string method;
        std::string path;   ///< Without the query, "%20" and the like replaced.
        std::string query;  ///< As sent, without the "?".
        HttpHeaders headers;
        std::string body;
    };
    struct Reply {
        int status = 200;
        /// Missing: the file of that path below the folder, or from status 300 on the words for the status.
        std::optional<std::string> body;
        /// Sent as they are. One of a usual name takes the place of the usual one; an empty one leaves it out.
        HttpHeaders headers;
        /// The very bytes to send, in place of all of the above.
        std::optional<std::string> raw;

        /// Of the body, or of the raw bytes; 0 is at once.
        int bytesPerSecond = 0;
        /// Bytes of the body, or raw ones, after which nothing more comes ...
        std::optional<std::size_t> stallAfter;
        /// ... or the connection ends.
        std::optional<std::size_t> cutAfter;
    };
    using Handler = std::function<Reply(const Request&)>;
    static constexpr int ALWAYS = -1;

    /// Serves the files below the folder and nothing outside it; without a folder, only replies given here.
    /// Port 0 takes a free one. Throws when the port is taken.
    explicit HttpServer(Files::Path folder = {}, int port = 0);
    ~HttpServer();
    HttpServer(const HttpServer&) = delete;
    HttpServer& operator=(const HttpServer&) = delete;

    int Port() const { return _port; }
    /// "http://127.0.0.1:PORT" and the path, which begins with "/".
    std::string Address(std::string_view path = {}) const;

    /// How the next requests of a path are answered; what is told later waits until this is used up.
    /// An empty path stands for all that have no replies of their own.
    void Answer(std::string path, Reply reply, int times = ALWAYS);
    void Answer(std::string path, Handler handler, int times = ALWAYS);
    /// Drops all replies given for the path.
    void Forget(const std::string& path) { _rules.erase(path); }

    /// Takes and answers requests as far as that goes without waiting, or waits up to so long for something to do.
    void Poll(int waitMilliseconds = 0);

    /// All so far, in the order of their last byte.
    const std::vector<Request>& Requests() const { return _requests; }

private:
    class Connection;
    struct Rule {
        Handler handler;
        int timesLeft;
    };

    void Accept();
    Reply ReplyTo(const Request& request);
    std::optional<std::string> FileAt(const std::string& path) const;

    const Files::Path _folder;
    int _socket = -1;
    int _port = 0;
    std::map<std::string, std::vector<Rule>> _rules;
    std::vector<std::unique_ptr<Connection>> _connections;
    std::vector<Request> _requests;
};
