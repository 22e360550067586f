#include "online/EngineWebRequest.h"

#include "online/AssetBundle.h"
#include "platform/io/Files.h"
#include "platform/render/Display.h"
#include "platform/render/PictureCodec.h"

EngineWebRequest EngineWebRequest::Get(std::string url) {
    EngineWebRequest request;
    request._url = std::move(url);
    return request;
}

EngineWebRequest EngineWebRequest::PostForm(std::string url, const std::vector<FormDataEntry>& form) {
    EngineWebRequest request = Get(std::move(url));
    request._method = Method::POST_FORM;
    for (const FormDataEntry& entry : form) request._form.emplace_back(entry.key, entry.value);
    return request;
}

EngineWebRequest EngineWebRequest::Post(std::string url, std::string body, std::string contentType) {
    EngineWebRequest request = Get(std::move(url));
    request._method = Method::POST;
    request._body = std::move(body);
    request._contentType = std::move(contentType);
    return request;
}

void EngineWebRequest::SetDownloadHandler(EDownloadHandler handler) {
    _handler = handler;
    _texture.reset();
}

void EngineWebRequest::Send() {
    switch (_method) {
        case Method::GET:
            _http = HttpRequest::Get(_url, _headers);
            break;
        case Method::POST_FORM:
            _http = HttpRequest::PostForm(_url, _form, _headers);
            break;
        case Method::POST:
            _http = HttpRequest::Post(_url, _body, _contentType, _headers);
            break;
    }
}

std::shared_ptr<const Picture> EngineWebRequest::Texture() const {
    if (_handler != EDownloadHandler::TEXTURE || !IsDone()) return nullptr;
    if (!_texture) _texture = PictureCodec::Decode(Body());
    return _texture;
}

std::shared_ptr<AssetBundle> EngineWebRequest::MakeAssetBundle() const {
    if (!IsDone() || !Error().empty()) return nullptr;
    return std::make_shared<AssetBundle>(Files::Path(_url).stem().string(), Body());
}
