#include "online/EngineWebRequest.h"

#include <png.h>

#include "online/AssetBundle.h"
#include "platform/io/Files.h"
#include "platform/render/Display.h"

namespace {
/// Bigger ones are a mistake, or meant to fill the memory.
constexpr png_uint_32 MAX_PICTURE_SIZE = 8192;

std::shared_ptr<const Picture> ReadPicture(const std::string& bytes) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return nullptr;
    if (image.width > MAX_PICTURE_SIZE || image.height > MAX_PICTURE_SIZE) {
        png_image_free(&image);
        return nullptr;
    }
    image.format = PNG_FORMAT_RGBA;
    auto picture = std::make_shared<Picture>();
    picture->width = static_cast<int>(image.width);
    picture->height = static_cast<int>(image.height);
    picture->pixels.resize(PNG_IMAGE_SIZE(image));
    if (!png_image_finish_read(&image, nullptr, picture->pixels.data(), 0, nullptr)) return nullptr;
    return picture;
}
}  // namespace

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
    if (!_texture) _texture = ReadPicture(Body());
    return _texture;
}

std::shared_ptr<AssetBundle> EngineWebRequest::MakeAssetBundle() const {
    if (!IsDone() || !Error().empty()) return nullptr;
    return std::make_shared<AssetBundle>(Files::Path(_url).stem().string(), Body());
}
