#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "online/FormDataEntry.h"
#include "platform/base/Enum.h"
#include "platform/io/Http.h"

class AssetBundle;
struct Picture;

/// What the body of an answer is turned into.
ENUM(EDownloadHandler, BUFFER, TEXTURE, ASSET_BUNDLE)

/// An HTTP request that is put together first and sent later, and that knows what to make of the answer.
class EngineWebRequest {
public:
    static EngineWebRequest Get(std::string url);
    static EngineWebRequest PostForm(std::string url, const std::vector<FormDataEntry>& form);
    static EngineWebRequest Post(std::string url, std::string body, std::string contentType);

    void SetRequestHeader(const std::string& name, const std::string& value) { _headers.push_back({name, value}); }
    void SetDownloadHandler(EDownloadHandler handler);
    std::optional<EDownloadHandler> DownloadHandler() const { return _handler; }
    void Send();
    /// Right after Send.
    void LimitBody(std::size_t bytes) { _http.LimitBody(bytes); }

    bool IsDone() const { return _http.IsDone(); }
    const std::string& Error() const { return _http.Error(); }
    float Progress() const { return _http.Progress(); }
    int Status() const { return _http.Status(); }
    const std::optional<HttpHeaders>& Headers() const { return _http.Headers(); }
    const std::string& Body() const { return _http.Body(); }
    std::string_view Text() const { return _http.Text(); }

    /// None for another handler, before the answer is there, and when it is no picture.
    std::shared_ptr<const Picture> Texture() const;
    std::shared_ptr<AssetBundle> MakeAssetBundle() const;

private:
    enum class Method { GET, POST_FORM, POST };

    std::string _url;
    Method _method = Method::GET;
    std::vector<std::pair<std::string, std::string>> _form;
    std::string _body;
    std::string _contentType;
    HttpHeaders _headers;
    std::optional<EDownloadHandler> _handler;
    HttpRequest _http;
    mutable std::shared_ptr<const Picture> _texture;
};
