/*
 * Answers HTTP/1 requests on the loopback address without a thread of its own, using non-blocking
 * sockets. Poll accepts clients, lets each Connection read and write as far as it can, and drops
 * those that have ended. When a request is complete, its Connection records it in _requests, asks
 * HttpServer::ReplyTo for a rule's answer or a file, and lays out the bytes; later polls go on
 * where the socket or the set speed stopped them. Nothing moves between calls of Poll, and a
 * connection carries a single request.
 */
#include "tools/server/HttpServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <ctime>
#include <system_error>

#include <fmt/chrono.h>
#include <fmt/format.h>

#include "platform/io/Text.h"

namespace {
using Clock = std::chrono::steady_clock;

constexpr std::size_t MAX_HEAD_BYTES = 64 << 10;
constexpr std::size_t MAX_BODY_BYTES = 16 << 20;
constexpr std::size_t MAX_CONNECTIONS = 64;
/// How long a client may take to notice the end of an answer.
constexpr auto PATIENCE = std::chrono::seconds(2);

// Setting bit 32 makes "A" into "a" and leaves "a" and "-" alone, so "content-length" matches
// "Content-Length".
bool IsSameName(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b, [](char x, char y) { return (x | 32) == (y | 32); });
}
/// The text up to the mark, which is taken off the rest with it.
std::string_view Take(std::string_view& rest, std::string_view mark) {
    // A missing mark gives npos, which becomes the whole length: everything is taken and the rest
    // is empty, which ends a loop over it. With a space as the mark, "GET /a HTTP/1.1" gives "GET"
    // and leaves "/a HTTP/1.1".
    const auto end = std::min(rest.find(mark), rest.size());
    const std::string_view taken = rest.substr(0, end);
    rest.remove_prefix(std::min(end + mark.size(), rest.size()));
    return taken;
}

std::string_view ReasonOf(int status) {
    switch (status) {
        case 200:
            return "OK";
        case 204:
            return "No Content";
        case 206:
            return "Partial Content";
        case 301:
            return "Moved Permanently";
        case 302:
            return "Found";
        case 304:
            return "Not Modified";
        case 400:
            return "Bad Request";
        case 403:
            return "Forbidden";
        case 404:
            return "Not Found";
        case 405:
            return "Method Not Allowed";
        case 411:
            return "Length Required";
        case 413:
            return "Content Too Large";
        case 431:
            return "Request Header Fields Too Large";
        case 500:
            return "Internal Server Error";
        case 503:
            return "Service Unavailable";
        default:
            return "";
    }
}

// Goes by the requested path even when a handler made the body, so a path without an ending gets
// the general type unless the reply brings its own Content-Type.
std::string_view TypeOf(const std::string& path) {
    const std::string ending = Files::Path(path).extension();
    if (ending == ".json") return "application/json";
    if (ending == ".txt" || ending == ".csv") return "text/plain; charset=utf-8";
    if (ending == ".png") return "image/png";
    if (ending == ".jpg") return "image/jpeg";
    if (ending == ".mp4") return "video/mp4";
    return "application/octet-stream";
}

HttpServer::Reply Plain(int status) { return {.status = status, .body = std::string(ReasonOf(status)) + "\n"}; }
}  // namespace

/// One request and its answer.
class HttpServer::Connection {
public:
    explicit Connection(int socket) : _socket(socket) {}
    ~Connection() { close(_socket); }

    int Socket() const { return _socket; }
    bool HasEnded() const { return _hasEnded; }
    /// Waits for the clock, not for the client.
    bool IsSlow() const { return _bytesPerSecond > 0 && _sent < _end; }
    // False before there is an answer, when _sent and _end are both 0.
    bool WantsToSend() const { return _sent < Allowed(); }

    /// Reads what has come. Answers a request when it is complete, or the status with which it is refused.
    void Read(HttpServer& server) {
        char bytes[16 << 10];
        ssize_t count;
        while ((count = recv(_socket, bytes, sizeof bytes, 0)) > 0) {
            // Once there is an answer, input is still read but dropped; reading is how the
            // client's leaving is noticed.
            if (!_hasReply) _input.append(bytes, static_cast<std::size_t>(count));
            // Leaves count positive, so that too much input is not taken for a lost client.
            if (_input.size() > MAX_HEAD_BYTES + MAX_BODY_BYTES) break;
        }
        const bool isGone = count == 0 || (count < 0 && errno != EAGAIN && errno != EINTR);
        // Done even when the client has stopped sending, since its last bytes and the end can
        // arrive in the same round.
        if (!_hasReply) TakeRequest(server);
        // Who sends no more may still listen, but not for ever.
        if (isGone && (!_hasReply || !WantsToSend())) _hasEnded = true;
    }

    void Write() {
        while (_hasReply && !_hasEnded && WantsToSend()) {
            // Without MSG_NOSIGNAL, writing to a connection the client has closed would raise
            // SIGPIPE, which by default ends the process.
            const ssize_t count = send(_socket, _output.data() + _sent, Allowed() - _sent, MSG_NOSIGNAL);
            if (count < 0 && errno == EINTR) continue;
            if (count < 0 && errno == EAGAIN) return;
            if (count <= 0) {
                _hasEnded = true;
                return;
            }
            _sent += static_cast<std::size_t>(count);
        }
        // A stalling connection stays open with nothing more to send until the client leaves,
        // which Read notices.
        if (!_hasReply || _sent < _end || _isStalling) return;
        // Closing at once could take back what the client has not read yet.
        if (!_finishedAt) {
            // Ends the sending side alone. The client sees the end of the answer and can close in
            // turn, which Read gets as a count of 0; PATIENCE is for those who do not.
            shutdown(_socket, SHUT_WR);
            _finishedAt = Clock::now();
        }
        if (Clock::now() - *_finishedAt > PATIENCE) _hasEnded = true;
    }

private:
    // Starts again from the first byte with each call until the request is complete or refused. A
    // refused one is neither recorded nor shown to a handler.
    void TakeRequest(HttpServer& server) {
        const auto headLength = _input.find("\r\n\r\n");
        if (headLength == _input.npos) {
            if (_input.size() > MAX_HEAD_BYTES) Send({}, Plain(431));
            return;
        }
        std::string_view head = std::string_view(_input).substr(0, headLength);
        std::string_view line = Take(head, "\r\n");
        Request request;
        request.method = Take(line, " ");
        std::string_view target = Take(line, " ");
        // Split first and unescaped afterwards, so that "%3F" stays part of the path. "/a%20b?x=1"
        // gives the path "/a b" and the query "x=1".
        request.path = Text::UrlUnescape(Take(target, "?"));
        request.query = target;
        if (!line.starts_with("HTTP/1.") || !request.path.starts_with('/')) return Send(request, Plain(400));

        std::size_t length = 0;
        while (!head.empty()) {
            std::string_view value = Take(head, "\r\n");
            const std::string_view name = Take(value, ":");
            value = Text::Trim(value);
            request.headers.push_back({std::string(name), std::string(value)});
            if (IsSameName(name, "Transfer-Encoding")) return Send(request, Plain(411));
            if (!IsSameName(name, "Content-Length")) continue;
            const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), length);
            // The whole value has to be a number: "12x" and an empty value are refused.
            if (error != std::errc() || end != value.data() + value.size()) return Send(request, Plain(400));
        }
        // Decided from the head, before waiting for a body that would be too large.
        if (length > MAX_BODY_BYTES) return Send(request, Plain(413));
        // The 4 is the length of the blank line's mark: a head of 100 bytes with a body of 20
        // needs 124. Until then the input is kept for the next Read.
        if (_input.size() < headLength + 4 + length) return;
        request.body = _input.substr(headLength + 4, length);
        // Comes before the handler, which therefore finds its own request at the end of
        // Requests().
        server._requests.push_back(request);
        Send(request, server.ReplyTo(request));
    }

    // Lays out the bytes and their limits; Write does the sending. The input is cleared here, so
    // the request must hold copies and not views into it.
    void Send(const Request& request, Reply reply) {
        _hasReply = true;
        _input.clear();
        if (reply.raw) {
            _output = std::move(*reply.raw);
        } else {
            const std::string body = reply.body.value_or("");
            HttpHeaders headers = {
                {"Date", fmt::format("{:%a, %d %b %Y %H:%M:%S} GMT", fmt::gmtime(std::time(nullptr)))},
                {"Content-Type", std::string(TypeOf(request.path))},
                {"Content-Length", std::to_string(body.size())},
                {"Connection", "close"}};
            for (const HttpHeader& header : reply.headers) {
                std::erase_if(headers, [&](const HttpHeader& usual) { return IsSameName(usual.name, header.name); });
            }
            headers.insert(headers.end(), reply.headers.begin(), reply.headers.end());
            _output = fmt::format("HTTP/1.1 {} {}\r\n", reply.status, ReasonOf(reply.status));
            for (const auto& [name, value] : headers) {
                if (!value.empty()) _output += name + ": " + value + "\r\n";
            }
            _output += "\r\n";
            _bodyStart = _output.size();
            // The answer to HEAD still states the length of the body it leaves out.
            if (request.method != "HEAD") _output += body;
        }
        const std::size_t bodyBytes = _output.size() - _bodyStart;
        // A stall counts if it comes no later than the cut or the end of the body. Of 100 bytes
        // with stallAfter 40, 40 go out and the connection hangs; with cutAfter 30 as well, 30 go
        // out and it closes. For raw bytes _bodyStart is 0, so the count begins at the first one.
        _isStalling = reply.stallAfter && *reply.stallAfter <= reply.cutAfter.value_or(bodyBytes);
        _end = _bodyStart +
               std::min({bodyBytes, reply.stallAfter.value_or(bodyBytes), reply.cutAfter.value_or(bodyBytes)});
        _bytesPerSecond = reply.bytesPerSecond;
        _startedAt = Clock::now();
    }

    /// How much of the output may be out by now.
    std::size_t Allowed() const {
        if (_bytesPerSecond <= 0) return _end;
        const double seconds = std::chrono::duration<double>(Clock::now() - _startedAt).count();
        // The head may go at once, the body by the time passed: at 1000 bytes a second, 2500 of
        // them after 2.5 seconds. Counting from the start lets a late poll catch up.
        return std::min(_end, _bodyStart + static_cast<std::size_t>(seconds * _bytesPerSecond));
    }

    const int _socket;
    std::string _input;
    std::string _output;
    std::size_t _bodyStart = 0;
    std::size_t _end = 0;
    std::size_t _sent = 0;
    int _bytesPerSecond = 0;
    bool _hasReply = false;
    bool _isStalling = false;
    bool _hasEnded = false;
    Clock::time_point _startedAt;
    std::optional<Clock::time_point> _finishedAt;
};

HttpServer::HttpServer(Files::Path folder, int port) : _folder(std::move(folder)) {
    _socket = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int yes = 1;
    setsockopt(_socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    socklen_t size = sizeof address;
    auto* const plain = reinterpret_cast<sockaddr*>(&address);
    // getsockname writes the bound address back, which turns port 0 into the number the system
    // chose.
    if (bind(_socket, plain, size) != 0 || listen(_socket, 64) != 0 || getsockname(_socket, plain, &size) != 0) {
        // Kept before close can change errno. The destructor does not run when a constructor
        // throws, so the socket is closed here.
        const int error = errno;
        close(_socket);
        throw std::system_error(error, std::generic_category(), fmt::format("Cannot listen on port {}", port));
    }
    _port = ntohs(address.sin_port);
}

HttpServer::~HttpServer() { close(_socket); }

std::string HttpServer::Address(std::string_view path) const {
    return fmt::format("http://127.0.0.1:{}{}", _port, path);
}

void HttpServer::Answer(std::string path, Reply reply, int times) {
    Answer(
        std::move(path), [reply = std::move(reply)](const Request&) { return reply; }, times);
}

void HttpServer::Answer(std::string path, Handler handler, int times) {
    _rules[std::move(path)].push_back({std::move(handler), times});
}

void HttpServer::Poll(int waitMilliseconds) {
    std::vector<pollfd> sockets{{_socket, POLLIN, 0}};
    for (const auto& connection : _connections) {
        // A slow connection does not ask for POLLOUT: its socket is usually writable, and poll
        // would return at once over and over. A wait of at most 10 ms paces it instead.
        const bool isSlow = connection->IsSlow();
        sockets.push_back({connection->Socket(),
                           static_cast<short>(connection->WantsToSend() && !isSlow ? POLLIN | POLLOUT : POLLIN), 0});
        if (isSlow) waitMilliseconds = std::min(waitMilliseconds, 10);
    }
    // The results are not looked at, because trying a non-blocking socket that has nothing to do
    // costs little.
    poll(sockets.data(), sockets.size(), waitMilliseconds);
    Accept();
    for (const auto& connection : _connections) {
        // Handlers run inside this loop, so a handler must not call Poll, which would change
        // _connections underneath it.
        connection->Read(*this);
        connection->Write();
    }
    std::erase_if(_connections, [](const auto& connection) { return connection->HasEnded(); });
}

void HttpServer::Accept() {
    // At the limit, further clients wait in the system's queue until a connection is dropped.
    while (_connections.size() < MAX_CONNECTIONS) {
        const int socket = accept4(_socket, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (socket < 0) return;
        _connections.push_back(std::make_unique<Connection>(socket));
    }
}

HttpServer::Reply HttpServer::ReplyTo(const Request& request) {
    Reply reply;
    const auto rulesOf = [this](const std::string& path) -> std::vector<Rule>* {
        const auto found = _rules.find(path);
        if (found == _rules.end()) return nullptr;
        // Used-up rules go at the next lookup. With times 2 the count runs 2, 1, 0, and the third
        // request gets the rule behind it. ALWAYS is negative and is not counted down, so it
        // stays.
        std::erase_if(found->second, [](const Rule& rule) { return rule.timesLeft == 0; });
        return found->second.empty() ? nullptr : &found->second;
    };
    auto* rules = rulesOf(request.path);
    if (!rules) rules = rulesOf("");
    if (rules) {
        Rule& rule = rules->front();
        if (rule.timesLeft > 0) --rule.timesLeft;
        // Answer can move the rules in memory and Forget can destroy them, so the handler being
        // run has to be a copy.
        const Handler handler = rule.handler;  // it may give new replies itself
        reply = handler(request);
    } else if (request.method != "GET" && request.method != "HEAD") {
        return Plain(405);
    }
    if (reply.raw || reply.body) return reply;
    // Reached by a GET or HEAD without a rule, and by a rule that gave no body. A missing file
    // becomes 404, whose words are filled in below.
    if (reply.status < 300) {
        reply.body = FileAt(request.path);
        if (!reply.body) reply.status = 404;
    }
    if (!reply.body) reply.body = Plain(reply.status).body;
    return reply;
}

std::optional<std::string> HttpServer::FileAt(const std::string& path) const {
    if (_folder.empty() || path.find('\0') != path.npos) return {};
    // Links and ".." are resolved first, so that what counts is where the file really lies.
    std::error_code error;
    const Files::Path folder = std::filesystem::canonical(_folder, error);
    if (error) return {};
    // relative_path takes off the leading "/", with which the path would replace the folder
    // instead of extending it. A file that does not exist is an error here.
    const Files::Path file = std::filesystem::canonical(folder / Files::Path(path).relative_path(), error);
    // Compares whole parts of the path: for the folder /srv/a, the file /srv/ab/x differs at "ab",
    // though its text begins the same.
    if (error || std::ranges::mismatch(folder, file).in1 != folder.end()) return {};
    return Files::Read(file);
}
