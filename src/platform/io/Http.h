#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct HttpHeader {
    std::string name, value;
    bool operator==(const HttpHeader&) const = default;
};
using HttpHeaders = std::vector<HttpHeader>;

struct HttpLimits {
    double connectSeconds = 10;
    /// Without a single byte, either way. Slow is fine; time in which nobody polls hardly counts.
    double silentSeconds = 30;
    double totalSeconds = 3600;
    int redirects = 5;
    std::size_t bodyBytes = 64 << 20;
};

/// What requests on their way share. Main thread only.
class Http {
public:
    /// Carries all requests on. Called once a frame, before everything else; nothing about a request changes
    /// at any other time, unless its owner aborts it.
    static void Poll();
    /// While one is open, a clock driven by hand must not run ahead of real time: time-outs would strike early.
    static bool IsAnyOpen();
    /// For the requests started from now on, in this run.
    static HttpLimits& Limits();
    /// Whether nobody on the way can listen in: the address is https, or plain http to this very machine.
    static bool IsSecure(const std::string& address);
};

/// One request, asked once a frame whether it is done. Addresses begin with "http://" or "https://", or name a file:
/// "file://" and its absolute path, or "jar:file://...!/assets/" and its name in the data folder, each taken literally.
/// Destroying the request, or assigning another one to it, aborts it.
class HttpRequest {
public:
    /// No request: never done.
    HttpRequest();
    ~HttpRequest();
    HttpRequest(HttpRequest&&) noexcept;
    HttpRequest& operator=(HttpRequest&&) noexcept;

    static HttpRequest Get(std::string address, HttpHeaders headers = {});
    static HttpRequest PostForm(std::string address, const std::vector<std::pair<std::string, std::string>>& fields,
                                HttpHeaders headers = {});
    /// A header "Content-Type" given here beats the content type.
    static HttpRequest Post(std::string address, std::string body, std::string contentType = "application/json",
                            HttpHeaders headers = {});

    explicit operator bool() const { return _transfer != nullptr; }

    bool IsDone() const;
    /// Why it failed: no connection, a time-out, a status of 400 or above, a missing file, an abort. Empty otherwise.
    const std::string& Error() const;
    /// 0 to 1. Moves by more than 1/100000 whenever bytes have come or gone, also when nobody knows how many will.
    float Progress() const;

    /// 0 when no answer came, and for files.
    int Status() const;
    /// The words beside the status, when the server sent any.
    const std::string& Reason() const;
    /// In the order received, names in capitals. None for files, and when no answer came.
    const std::optional<HttpHeaders>& Headers() const;
    /// The first header of that name in whatever letter case.
    std::optional<std::string> Header(std::string_view name) const;
    /// Complete or empty. An answer with an error status has its body, too.
    const std::string& Body() const;
    /// The body without the mark that some editors put before a text.
    std::string_view Text() const;

    /// A longer answer is an error. To be set before the next Poll.
    void LimitBody(std::size_t bytes);
    /// These, too, are set before the next Poll. A request that takes longer in all is an error.
    void LimitSeconds(double seconds);
    /// So is a redirect to plain http.
    void RedirectOnlyToHttps();
    /// Another word than "GET" or "POST"; letters only.
    void SetMethod(const std::string& method);
    void Abort();

private:
    const struct HttpAnswer& Answer() const;

    std::unique_ptr<class HttpTransfer> _transfer;
};
