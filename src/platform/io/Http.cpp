/*
 * Runs web requests through libcurl's multi interface and reads local files behind the same
 * request type. An HttpRequest owns an HttpTransfer, which enters itself in the open list of the
 * run's HttpClient when it is made. Http::Poll lets libcurl work, hands finished handles to
 * OnLibraryDone, then polls what is still open for stored errors, files and silence. Every ending
 * goes through Close, which sets isDone and takes the transfer off the list; until then the
 * request shows an empty answer. Options are meant to be set between making a request and the next
 * Poll.
 */
#include "platform/io/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <chrono>

#include <fmt/format.h>

#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/io/Files.h"
#include "platform/io/Text.h"

namespace {
// Counted over a whole transfer: the heads of redirects add up with that of the last answer.
constexpr std::size_t MAX_HEAD_BYTES = 256 << 10;
constexpr std::string_view FILE_SCHEME = "file://";
constexpr std::string_view PACKAGE_SCHEME = "jar:file://";
constexpr std::string_view PACKAGE_FOLDER = "!/assets/";

// Touches ASCII letters only and ignores the locale, so header names and hosts compare the same
// everywhere.
char Capital(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c; }
std::string Capitals(std::string_view text) {
    std::string capitals(text);
    std::ranges::transform(capitals, capitals.begin(), Capital);
    return capitals;
}

/// The file that an address names; none for one on the network.
std::optional<Files::Path> FileOf(std::string_view address) {
    if (address.starts_with(FILE_SCHEME)) return address.substr(FILE_SCHEME.size());
    if (!address.starts_with(PACKAGE_SCHEME)) return {};
    const auto folder = address.find(PACKAGE_FOLDER);
    // An empty path, not none: the address still counts as a file's, so the constructor does not
    // complain about its scheme.
    if (folder == address.npos) return Files::Path();
    const Files::Path name = address.substr(folder + PACKAGE_FOLDER.size());
    // Compares whole path components: "a..b" passes, while "../x" and also "a/../b" are turned
    // down. An absolute name would replace the data folder when joined to it.
    const bool isInside = name.is_relative() && std::ranges::find(name, Files::Path("..")) == name.end();
    return isInside ? Files::DataFolder() / name : Files::Path();
}

/// Empty when there is none. The library reads the address, so that the host which is checked is the one that it would
/// call.
std::string PartOf(const std::string& address, CURLUPart which) {
    // With flags 0 libcurl guesses no scheme, so an address without one fails to parse and the
    // result is empty. Only the text up to the first NUL is read.
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), &curl_url_cleanup);
    char* text = nullptr;
    if (curl_url_set(parts.get(), CURLUPART_URL, address.c_str(), 0) == CURLUE_OK)
        curl_url_get(parts.get(), which, &text, 0);
    // libcurl hands out a copy that the caller must free. A null pointer, left when parsing failed
    // or the part is absent, is never passed to the deleter.
    const std::unique_ptr<char, decltype(&curl_free)> owned(text, &curl_free);
    return Capitals(text ? text : "");
}
bool IsOnThisMachine(const std::string& address) {
    // PartOf answers in capitals, hence "LOCALHOST"; libcurl leaves the brackets around an IPv6
    // host.
    const std::string host = PartOf(address, CURLUPART_HOST);
    return host == "127.0.0.1" || host == "[::1]" || host == "LOCALHOST";
}
}  // namespace

/// All open transfers of a run.
struct HttpClient {
    CURLM* multi = curl_multi_init();
    // Not owned. The constructor of a transfer adds it, Close takes it out.
    std::vector<HttpTransfer*> open;
    // The body and silence limits are copied into a transfer when it is made, the others go into
    // its libcurl handle, so a change leaves running requests alone.
    HttpLimits limits;

    ~HttpClient();
};

// Filled bit by bit while the transfer runs; HttpRequest::Answer holds it back until the transfer
// is done.
struct HttpAnswer {
    std::string error;
    int status = 0;
    std::string reason;
    std::optional<HttpHeaders> headers;
    std::string body;
};

// Must stay at one address: the client's list and libcurl's callbacks hold plain pointers to it,
// hence no copying.
class HttpTransfer {
public:
    bool isDone = false;
    float progress = 0;
    HttpAnswer answer;

    HttpTransfer(HttpClient& client, std::string address, HttpHeaders headers, std::optional<std::string> body);
    ~HttpTransfer() { Close(); }
    HttpTransfer(const HttpTransfer&) = delete;
    HttpTransfer& operator=(const HttpTransfer&) = delete;

    /// Ends those that never reach the network.
    void Poll();
    void OnLibraryDone(CURLcode result);
    void Fail(std::string why);

    // Can only lower the limit: asking for 100 MiB when the client allows 64 leaves it at 64.
    void LimitBody(std::size_t bytes) { _maxBodyBytes = std::min(_maxBodyBytes, bytes); }
    template <class T>
    void SetOption(CURLoption option, T value) {
        // Files and refused addresses have no handle. Close frees the handle but leaves the
        // pointer as it was, so isDone has to be asked as well.
        if (_handle && !isDone) curl_easy_setopt(_handle, option, value);
    }

private:
    void Prepare();
    bool AddHeaderLines();
    void TakeHeadLine(std::string_view line);
    void UpdateProgress();
    void Close();

    static std::size_t OnHeadLine(char* bytes, std::size_t size, std::size_t count, void* transfer);
    static std::size_t OnBody(char* bytes, std::size_t size, std::size_t count, void* transfer);

    /// None once the transfer has ended.
    HttpClient* _client;
    const std::string _address;
    const HttpHeaders _sentHeaders;
    // libcurl reads the body from here without copying it, so it must not change or go before the
    // handle does.
    const std::optional<std::string> _sentBody;
    std::size_t _maxBodyBytes;
    const double _maxSilentSeconds;

    CURL* _handle = nullptr;
    curl_slist* _headerLines = nullptr;
    // libcurl writes into this while the handle lives; it stays empty if there is nothing to add
    // to the result code.
    char _libraryError[CURL_ERROR_SIZE] = {};
    /// Found out here, and so better than what the library says.
    std::string _ownError;
    std::size_t _headBytes = 0;
    // The sum at the last UpdateProgress. A different sum now means that the connection is alive.
    std::size_t _bytesSeen = 0;
    double _silentSeconds = 0;
    std::chrono::steady_clock::time_point _polledAt = std::chrono::steady_clock::now();
};

namespace {
PerRun<HttpClient> client;
}  // namespace

// Each Fail ends in Close, which takes the transfer off the list, so the loop comes to an end. It
// has to run before the cleanup, because Close still needs the multi handle. The transfers
// themselves live on, without a client, until their requests go.
HttpClient::~HttpClient() {
    while (!open.empty()) open.back()->Fail("The run has ended");
    curl_multi_cleanup(multi);
}

HttpTransfer::HttpTransfer(HttpClient& client, std::string address, HttpHeaders headers,
                           std::optional<std::string> body)
    : _client(&client),
      _address(std::move(address)),
      _sentHeaders(std::move(headers)),
      _sentBody(std::move(body)),
      _maxBodyBytes(client.limits.bodyBytes),
      _maxSilentSeconds(client.limits.silentSeconds) {
    // Entered even if the request turns out to be unusable, so that the next Poll reports the
    // error like any other.
    client.open.push_back(this);
    const std::string scheme = Capitals(_address.substr(0, 8));
    if (scheme.starts_with("HTTP://") || scheme == "HTTPS://") {
        Prepare();
    } else if (!FileOf(_address)) {
        // Only stored here; Poll turns it into a failure.
        _ownError = "The address is neither http nor https: " + _address;
    }
}

void HttpTransfer::Prepare() {
    // Header lines come first: if one is refused, no handle is made and nothing is sent.
    if (!AddHeaderLines()) return;
    _handle = curl_easy_init();
    // curl_easy_setopt takes variable arguments, so each value must already have the exact type
    // that its option expects: hence 1L and the casts. Time-outs are kept at 1 ms or more, since
    // libcurl reads 0 as its default.
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(_handle, option, value); };
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_URL, _address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    // A company's proxy would look for this machine at itself.
    if (IsOnThisMachine(_address)) set(CURLOPT_PROXY, "");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, static_cast<long>(_client->limits.redirects));
    set(CURLOPT_CONNECTTIMEOUT_MS, std::max(1L, SaturatingCast<long>(_client->limits.connectSeconds * 1000)));
    set(CURLOPT_TIMEOUT_MS, std::max(1L, SaturatingCast<long>(_client->limits.totalSeconds * 1000)));
    set(CURLOPT_NOSIGNAL, 1L);
    // Dropping a request while its host is looked up would otherwise hold the game until the look-up ends.
    set(CURLOPT_QUICK_EXIT, 1L);
    set(CURLOPT_ERRORBUFFER, _libraryError);
    set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
    set(CURLOPT_HEADERFUNCTION, &OnHeadLine);
    set(CURLOPT_HEADERDATA, this);
    set(CURLOPT_WRITEFUNCTION, &OnBody);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_HTTPHEADER, _headerLines);
    // An empty body still makes a POST. The size is given explicitly, so that zero bytes within
    // the body do not cut it short.
    if (_sentBody) {
        set(CURLOPT_POST, 1L);
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_sentBody->size()));
        set(CURLOPT_POSTFIELDS, _sentBody->data());
    }
    // Adding only queues the request; the network is driven by Http::Poll.
    if (curl_multi_add_handle(_client->multi, _handle) != CURLM_OK) _ownError = "The request cannot be started";
}

bool HttpTransfer::AddHeaderLines() {
    // libcurl copies the line, so a temporary string will do. The list is freed in Close, also
    // when a later header is refused.
    const auto add = [this](const std::string& line) { _headerLines = curl_slist_append(_headerLines, line.c_str()); };
    // The length is given because the view would otherwise stop before the NUL.
    constexpr std::string_view LINE_ENDS("\r\n\0", 3);
    for (const auto& [name, value] : _sentHeaders) {
        // A line end within a name or value would start a header of its own, and a NUL would cut
        // the line off at c_str().
        if (name.empty() || name.find_first_of(": ;\t") != name.npos || name.find_first_of(LINE_ENDS) != name.npos ||
            value.find_first_of(LINE_ENDS) != value.npos) {
            _ownError = "A request header is malformed: " + name;
            return false;
        }
        // The library takes "name:" as "leave that header out".
        add(Text::Trim(value).empty() ? name + ";" : name + ": " + value);
    }
    // Few servers ask for the body, and the library would wait a second for that.
    if (_sentBody) add("Expect:");
    return true;
}

std::size_t HttpTransfer::OnHeadLine(char* bytes, std::size_t size, std::size_t count, void* transfer) {
    auto& self = *static_cast<HttpTransfer*>(transfer);
    self._headBytes += size * count;
    // Returning anything but the number of bytes received makes libcurl end the transfer with an
    // error; OnLibraryDone then prefers _ownError to it.
    if (self._headBytes > MAX_HEAD_BYTES) {
        self._ownError = "The answer has too many headers";
        return 0;
    }
    self.TakeHeadLine({bytes, size * count});
    return size * count;
}

void HttpTransfer::TakeHeadLine(std::string_view line) {
    if (line.starts_with("HTTP/")) {  // also after a redirect: only the last answer counts
        answer.headers.emplace();
        // "HTTP/1.1 404 Not Found" leaves "404 Not Found", then "Not Found". "HTTP/2 200" has no
        // second space: min turns npos into the length, where substr would throw, and the reason
        // is empty.
        const std::string_view rest = Text::Trim(line.substr(std::min(line.find(' '), line.size())));
        answer.reason = Text::Trim(rest.substr(std::min(rest.find(' '), rest.size())));
        return;
    }
    if (!answer.headers) return;
    const auto colon = line.find(':');
    // An indented line continues the header before it and is joined to it with one space. The
    // blank line that ends the head has no colon and adds nothing.
    if ((line.starts_with(' ') || line.starts_with('\t')) && !answer.headers->empty()) {
        if (const auto more = Text::Trim(line); !more.empty()) answer.headers->back().value.append(" ").append(more);
    } else if (colon != line.npos) {
        answer.headers->push_back(
            {Capitals(Text::Trim(line.substr(0, colon))), std::string(Text::Trim(line.substr(colon + 1)))});
    }
}

std::size_t HttpTransfer::OnBody(char* bytes, std::size_t size, std::size_t count, void* transfer) {
    auto& self = *static_cast<HttpTransfer*>(transfer);
    // Subtracting cannot overflow as a sum could, provided the body is never longer than the
    // limit. That is why LimitBody belongs before the next Poll, while the body is empty. An
    // answer of exactly the limit passes.
    if (size * count > self._maxBodyBytes - self.answer.body.size()) {
        self._ownError = fmt::format("The answer is longer than {} bytes", self._maxBodyBytes);
        return 0;
    }
    self.answer.body.append(bytes, size * count);
    return size * count;
}

void HttpTransfer::Poll() {
    // Stored errors come first: with one there may be no handle, and the address may name no file.
    // Past both checks, FileOf surely has a value.
    if (!_ownError.empty()) return Fail(std::move(_ownError));
    if (_handle) return UpdateProgress();
    if (auto bytes = Files::Read(*FileOf(_address))) {
        answer.body = std::move(*bytes);
        progress = 1;
        Close();
    } else {
        Fail("There is no such file: " + _address);
    }
}

void HttpTransfer::UpdateProgress() {
    curl_off_t sent = 0, length = -1;
    curl_easy_getinfo(_handle, CURLINFO_SIZE_UPLOAD_T, &sent);
    // Sent bytes count too, so a long upload does not pass for silence.
    const std::size_t bytes = _headBytes + answer.body.size() + static_cast<std::size_t>(sent);
    const auto now = std::chrono::steady_clock::now();
    const std::chrono::duration<double> sinceLastPoll = now - std::exchange(_polledAt, now);
    // One poll adds a second at most: after a pause of 20 seconds in the game, only 1 is counted.
    _silentSeconds += std::min(sinceLastPoll.count(), 1.0);
    if (bytes == std::exchange(_bytesSeen, bytes)) {
        if (_silentSeconds > _maxSilentSeconds) Fail(fmt::format("Nothing came for {} seconds", _maxSilentSeconds));
        return;
    }
    _silentSeconds = 0;
    curl_easy_getinfo(_handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    constexpr float STEP = 1.5e-5f, NEARLY_DONE = 0.9999f, HALF_WAY_BYTES = 256 << 10;
    const float received = static_cast<float>(answer.body.size());
    // With a known length of 1000, 250 bytes give 0.25. With an unknown one, 256 KiB count as
    // half, and more bytes approach 1 without a jump.
    const float share = received / (length > 0 ? static_cast<float>(length) : received + HALF_WAY_BYTES);
    // Never runs backwards as long as it is below the cap; 1 itself is left to a finished
    // transfer.
    progress = std::min(std::max(share, progress + STEP), NEARLY_DONE);
}

void HttpTransfer::OnLibraryDone(CURLcode result) {
    long code = 0;
    // Asked for before any Close frees the handle, and before the error checks, so that a failed
    // transfer keeps its status.
    curl_easy_getinfo(_handle, CURLINFO_RESPONSE_CODE, &code);
    answer.status = static_cast<int>(code);
    if (!_ownError.empty()) return Fail(std::move(_ownError));
    if (result != CURLE_OK) return Fail(*_libraryError ? _libraryError : curl_easy_strerror(result));
    // Not a Fail, which would clear the body: error pages stay readable. Trim removes the space
    // left when there is no reason, giving "404".
    if (answer.status >= 400) answer.error = Text::Trim(fmt::format("{} {}", answer.status, answer.reason));
    progress = 1;
    Close();
}

void HttpTransfer::Fail(std::string why) {
    answer.error = std::move(why);
    answer.body.clear();  // nobody shall take half a file for a whole one
    Close();
}

void HttpTransfer::Close() {
    // A second call, such as the destructor's after a normal end, does nothing.
    if (!_client) return;
    isDone = true;
    std::erase(_client->open, this);
    if (_handle) {
        // The handle leaves the multi handle before it is freed, and the header list goes last,
        // since the handle refers to it.
        curl_multi_remove_handle(_client->multi, _handle);
        curl_easy_cleanup(_handle);
    }
    curl_slist_free_all(_headerLines);
    _client = nullptr;
}

void Http::Poll() {
    if (client->open.empty()) return;
    int count = 0;
    curl_multi_perform(client->multi, &count);
    while (const CURLMsg* message = curl_multi_info_read(client->multi, &count)) {
        if (message->msg != CURLMSG_DONE) continue;
        HttpTransfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        // The result is passed by value: OnLibraryDone removes the handle, and after that
        // libcurl's message must not be read.
        transfer->OnLibraryDone(message->data.result);
    }
    // Walks a copy, because a transfer that ends in its Poll erases itself from the list.
    for (HttpTransfer* transfer : std::vector(client->open)) transfer->Poll();
}

bool Http::IsAnyOpen() { return !client->open.empty(); }
HttpLimits& Http::Limits() { return client->limits; }

bool Http::IsSecure(const std::string& address) {
    // PartOf would see only what stands before the NUL, and so judge another address than the one
    // given.
    if (address.find('\0') != address.npos) return false;
    const std::string scheme = PartOf(address, CURLUPART_SCHEME);
    // Behind a user name, browsers may find another host than the library does.
    return scheme == "HTTPS" ||
           (scheme == "HTTP" && IsOnThisMachine(address) && PartOf(address, CURLUPART_USER).empty());
}

// These stand here because HttpTransfer is incomplete in the header, and unique_ptr needs the
// whole type to destroy it.
HttpRequest::HttpRequest() = default;
HttpRequest::~HttpRequest() = default;
HttpRequest::HttpRequest(HttpRequest&&) noexcept = default;
HttpRequest& HttpRequest::operator=(HttpRequest&&) noexcept = default;

HttpRequest HttpRequest::Get(std::string address, HttpHeaders headers) {
    HttpRequest request;
    request._transfer = std::make_unique<HttpTransfer>(*client, std::move(address), std::move(headers), std::nullopt);
    return request;
}

void HttpRequest::LimitBody(std::size_t bytes) {
    if (_transfer) _transfer->LimitBody(bytes);
}

void HttpRequest::LimitSeconds(double seconds) {
    // Replaces the client's total limit for this request. Less than a millisecond becomes 1, as 0
    // would mean no limit.
    if (_transfer) _transfer->SetOption(CURLOPT_TIMEOUT_MS, std::max(1L, SaturatingCast<long>(seconds * 1000)));
}

void HttpRequest::RedirectOnlyToHttps() {
    if (_transfer) _transfer->SetOption(CURLOPT_REDIR_PROTOCOLS_STR, "https");
}

void HttpRequest::SetMethod(const std::string& method) {
    if (!_transfer) return;
    const auto isLetter = [](char c) { return Capital(c) >= 'A' && Capital(c) <= 'Z'; };
    // The word goes into the request line as it is, so spaces and line ends must be kept out. This
    // fails at once, without waiting for Poll.
    if (method.empty() || !std::ranges::all_of(method, isLetter)) return _transfer->Fail("The method is malformed");
    _transfer->SetOption(CURLOPT_CUSTOMREQUEST, method.c_str());
}

HttpRequest HttpRequest::PostForm(std::string address, const std::vector<std::pair<std::string, std::string>>& fields,
                                  HttpHeaders headers) {
    std::string form;
    for (const auto& [name, value] : fields) {
        // The fields a = 1 and b = 2 become "a=1&b=2".
        if (!form.empty()) form += '&';
        form.append(Text::UrlEscape(name)).append("=").append(Text::UrlEscape(value));
    }
    return Post(std::move(address), std::move(form), "application/x-www-form-urlencoded", std::move(headers));
}

HttpRequest HttpRequest::Post(std::string address, std::string body, std::string contentType, HttpHeaders headers) {
    const bool hasType = std::ranges::any_of(headers, [](const auto& h) { return Capitals(h.name) == "CONTENT-TYPE"; });
    // Without any, the library would call the body a form.
    if (!hasType) headers.push_back({"Content-Type", contentType.empty() ? "application/octet-stream" : contentType});
    HttpRequest request;
    request._transfer =
        std::make_unique<HttpTransfer>(*client, std::move(address), std::move(headers), std::move(body));
    return request;
}

bool HttpRequest::IsDone() const { return _transfer && _transfer->isDone; }
float HttpRequest::Progress() const { return _transfer ? _transfer->progress : 0; }

const HttpAnswer& HttpRequest::Answer() const {
    // Gives the getters something to refer to before the end: status 0, no headers, empty texts.
    static const HttpAnswer NONE_YET;
    return IsDone() ? _transfer->answer : NONE_YET;
}
const std::string& HttpRequest::Error() const { return Answer().error; }
int HttpRequest::Status() const { return Answer().status; }
const std::string& HttpRequest::Reason() const { return Answer().reason; }
const std::optional<HttpHeaders>& HttpRequest::Headers() const { return Answer().headers; }
const std::string& HttpRequest::Body() const { return Answer().body; }

std::string_view HttpRequest::Text() const {
    constexpr std::string_view MARK = "\xEF\xBB\xBF";
    // The result points into the stored body and lasts no longer than the transfer.
    const std::string_view body = Body();
    return body.starts_with(MARK) ? body.substr(MARK.size()) : body;
}

std::optional<std::string> HttpRequest::Header(std::string_view name) const {
    if (!Headers()) return {};
    // Stored names are already in capitals, so only the wanted one is converted.
    const auto header = std::ranges::find(*Headers(), Capitals(name), &HttpHeader::name);
    return header == Headers()->end() ? std::nullopt : std::optional(header->value);
}

void HttpRequest::Abort() {
    // A finished answer is kept: aborting it changes nothing.
    if (_transfer && !_transfer->isDone) _transfer->Fail("The request was aborted");
}
